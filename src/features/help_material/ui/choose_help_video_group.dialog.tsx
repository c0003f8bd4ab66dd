import { useLocalizations } from '@/core/domain/use_controller';
import { MultipleChoiceCard } from '@/core/ui/multiple_choice_card';

interface ChooseHelpVideoGroupDialogProps {
  /** Receives the ticked groups when the person keeps them. */
  onSelected: (groups: readonly string[]) => void;
  selectedGroups: readonly string[];
  possibleGroups: readonly string[];
}

/** Asks of which groups a list shows the videos. */
export function ChooseHelpVideoGroupDialog(props: ChooseHelpVideoGroupDialogProps) {
  const { onSelected, selectedGroups, possibleGroups } = props;
  const texts = useLocalizations();
  return (
    <MultipleChoiceCard
      title={texts.text('assignHelpVideoScreen.group')}
      options={possibleGroups.map((group) => ({ value: group, label: group }))}
      initialValues={selectedGroups}
      keepText={texts.text('assignHelpVideoScreen.select')}
      onKeep={onSelected}
    />
  );
}
