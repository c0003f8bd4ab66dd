import { useLocalizations } from '@/core/domain/use_controller';
import { useRoute, useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { ChooseEntryScreen } from '@/core/ui/choose_entry.screen';
import { LoadingErrorMessage } from '@/core/ui/loading_error_message';
import type { Reaction } from '../data/coded_value.model';
import { ChooseReactionController } from '../domain/choose_reaction.controller';
import { ReactionAllergyCardWidget } from './reaction_allergy_card.widget';

interface PageArguments {
  reactionValuesKey: readonly Reaction[];
  onReactionSelectedKey: (reaction: Reaction) => void;
}

export const page = ({ reactionValuesKey, onReactionSelectedKey }: PageArguments): Page => ({
  Screen: ChooseReactionScreen,
  controller: new ChooseReactionController(reactionValuesKey, onReactionSelectedKey),
});

/** All reactions of an allergy. */
function ChooseReactionScreen() {
  const texts = useLocalizations();
  const route = useRoute();
  const controller = useRouteController(ChooseReactionController);
  const { selected, shownEntries } = controller;

  const confirm = () => {
    controller.onReactionSelected(selected!);
    route.close();
  };

  return (
    <ChooseEntryScreen
      title={texts.text('chooseReactionScreen.title')}
      searchTerm={controller.searchTerm}
      onSearch={(term) => controller.setSearchTerm(term)}
      onConfirm={selected && confirm}
    >
      {shownEntries.length === 0 && (
        <LoadingErrorMessage message={texts.text('addAllergyScreen.reactionNotFound')} topPadding={24} />
      )}
      {shownEntries.map((reaction) => (
        <ReactionAllergyCardWidget
          key={reaction.code}
          text={reaction.designation ?? ''}
          isSelected={reaction.code === selected?.code}
          onTap={() => controller.select(reaction)}
        />
      ))}
    </ChooseEntryScreen>
  );
}
