import { useLocalizations } from '@/core/domain/use_controller';
import { MultipleChoiceCard } from '@/core/ui/multiple_choice_card';
import type { FormalEntityModel } from '@/models/measurement.model';

interface FilterExecutantDialogProps {
  executants: readonly FormalEntityModel[];
  selectedExecutants: readonly FormalEntityModel[];
  onExecutantsSelected: (executants: readonly FormalEntityModel[]) => void;
}

/** Asks whose measurements a history shows; none means everybody's. */
export function FilterExecutantDialog(props: FilterExecutantDialogProps) {
  const { executants, selectedExecutants, onExecutantsSelected } = props;
  const texts = useLocalizations();
  return (
    <MultipleChoiceCard
      title={texts.text('fullHistoryScreen.executants')}
      options={executants.map(({ idEntity, name }) => ({ value: idEntity, label: name }))}
      initialValues={selectedExecutants.map(({ idEntity }) => idEntity)}
      keepText={texts.text('fullHistoryScreen.select')}
      onKeep={(ids) => onExecutantsSelected(executants.filter(({ idEntity }) => ids.includes(idEntity)))}
    />
  );
}
