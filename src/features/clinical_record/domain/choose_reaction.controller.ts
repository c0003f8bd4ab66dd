import type { Reaction } from '../data/coded_value.model';
import { ChooseEntryController } from './choose_entry.controller';

/** All reactions of an allergy. */
export class ChooseReactionController extends ChooseEntryController<Reaction> {
  constructor(
    reactions: readonly Reaction[],
    readonly onReactionSelected: (reaction: Reaction) => void,
  ) {
    super();
    this.entries = reactions;
  }
}
