import { useLocalizations } from '@/core/domain/use_controller';
import { useRoute, useRouteController } from '@/core/navigation/route_context';
import { LoadingErrorMessage } from '@/core/ui/loading_error_message';
import { ChooseReactionController } from '../domain/choose_reaction.controller';
import { ChooseEntryScreen, ReactionAllergyCardWidget } from './choose_entry.screen';

/** All reactions of an allergy. */
export function ChooseReactionScreen() {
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
