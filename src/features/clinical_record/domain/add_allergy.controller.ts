import { BaseController, ViewState } from '@/core/domain/base_controller';
import { getIt } from '@/core/injection/get_it';
import { AllergyEvent, Listeners } from '@/core/listeners/listeners';
import { sessionManager } from '@/core/session/session_manager';
import * as Utils from '@/utils/utils';
import { AllergiesRepository } from '../data/allergies.repository';
import { type AllergyDataModel, AllergyType } from '../data/allergy.model';
import {
  type AllergySearchResultModel,
  type Category,
  type Reaction,
  type Severity,
  severityCodes,
} from '../data/coded_value.model';

const needed = [
  ['allergy', 'selectedAllergy'],
  ['reaction', 'selectedReaction'],
  ['category', 'selectedCategory'],
  ['lastReaction', 'lastReaction'],
  ['severity', 'selectedSeverity'],
] as const;

/** An allergy that a carer is about to add to the record of the patient whom they have opened. */
export class AddAllergyController extends BaseController {
  selectedType = AllergyType.food;
  selectedAllergy: AllergySearchResultModel | null = null;
  selectedReaction: Reaction | null = null;
  selectedCategory: Category | null = null;
  selectedSeverity: Severity | null = null;
  lastReaction: Date | null = null;
  /** What the two search fields show. Whatever is typed there chooses nothing yet. */
  allergyText = '';
  reactionText = '';
  private allergyData: AllergyDataModel | null = null;
  readonly patientName = sessionManager.selectedPatient?.name ?? null;
  private readonly username = sessionManager.selectedPatient?.username ?? null;

  constructor() {
    super();
    this.load().catch(Utils.logFailure);
  }

  async load() {
    this.setState(ViewState.busy);
    this.allergyData = await getIt(AllergiesRepository).getAllergyReactions();
    this.setState(this.allergyData ? ViewState.idle : ViewState.error);
  }

  get reactions() {
    return this.allergyData?.reactions ?? [];
  }

  get categories() {
    return this.allergyData?.categories ?? [];
  }

  /** The mild ones first. */
  get severities() {
    const rank = ({ code }: Severity) =>
      code === severityCodes.mild ? 0 : code === severityCodes.severe ? 2 : 1;
    return (this.allergyData?.severities ?? []).toSorted((a, b) => rank(a) - rank(b));
  }

  /** Each type has allergens of its own. */
  setSelectedType(type: AllergyType) {
    if (type === this.selectedType) return;
    this.selectedType = type;
    this.setSelectedAllergy(null);
  }

  setAllergyText(text: string) {
    this.allergyText = text;
    this.selectedAllergy = null;
    this.notifyListeners();
  }

  setSelectedAllergy(allergen: AllergySearchResultModel | null) {
    this.selectedAllergy = allergen;
    this.allergyText = allergen?.designation ?? '';
    this.notifyListeners();
  }

  setReactionText(text: string) {
    this.reactionText = text;
    this.selectedReaction = null;
    this.notifyListeners();
  }

  setSelectedReaction(reaction: Reaction) {
    this.selectedReaction = reaction;
    this.reactionText = reaction.designation ?? '';
    this.notifyListeners();
  }

  setSelectedCategory(category: Category) {
    this.selectedCategory = category;
    this.notifyListeners();
  }

  setSelectedSeverity(severity: Severity) {
    this.selectedSeverity = severity;
    this.notifyListeners();
  }

  setLastReaction(date: Date) {
    this.lastReaction = date;
    this.notifyListeners();
  }

  /** Throws when the server can't be asked. */
  async searchAllergy(text: string) {
    const found = await getIt(AllergiesRepository).searchAllergy(text, this.selectedType);
    if (!found) throw new Error('The catalogue of allergens could not be searched');
    return found;
  }

  searchReaction(text: string) {
    return this.reactions.filter(({ designation }) => Utils.isFound(text, designation));
  }

  /** All that is chosen, once nothing is missing. */
  private get allergy() {
    const { username, lastReaction } = this;
    const code = this.selectedAllergy?.code;
    const reaction = this.selectedReaction?.code;
    const reactionCategory = this.selectedCategory?.code;
    const reactionSeverity = this.selectedSeverity?.code;
    if (!username || !lastReaction || !code || !reaction || !reactionCategory || !reactionSeverity)
      return null;
    const type = this.selectedType;
    return { username, type, code, reaction, reactionCategory, reactionSeverity, lastReaction };
  }

  get canKeep() {
    return this.viewState === ViewState.idle && this.allergy !== null;
  }

  /** What still has to be chosen, in the order of the form. */
  get missing() {
    return needed.filter(([, choice]) => this[choice] === null).map(([field]) => field);
  }

  /** Whether the server has it now. */
  async addAllergy(): Promise<boolean> {
    const { allergy } = this;
    if (!allergy) return false;
    const isAdded = await getIt(AllergiesRepository).addAllergy(allergy);
    if (isAdded && sessionManager.isInView(allergy.username)) {
      Listeners.allergyListener.add(AllergyEvent.addAllergy);
      if (!this.isDisposed) Listeners.seenAdditionListener.add();
    }
    return isAdded;
  }
}
