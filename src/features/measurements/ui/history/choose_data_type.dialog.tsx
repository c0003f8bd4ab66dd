import { useLocalizations } from '@/core/domain/use_controller';
import { MultipleChoiceCard } from '@/core/ui/multiple_choice_card';
import { ManualDeviceTypeEnum } from '@/models/manual_device_type';
import { measurementGroups } from '@/resources/measurement_groups';

const types = Object.values(ManualDeviceTypeEnum) as ManualDeviceTypeEnum[];

interface ChooseDataTypeDialogProps {
  /** Codes of data-type groups. */
  selectedTypes: readonly string[];
  onTypesSelected: (types: readonly string[]) => void;
}

/** Asks which kinds of measurement a history shows; none means all. */
export function ChooseDataTypeDialog({ selectedTypes, onTypesSelected }: ChooseDataTypeDialogProps) {
  const texts = useLocalizations();
  return (
    <MultipleChoiceCard<string>
      title={texts.text('fullHistoryScreen.measurementTypes')}
      options={types.map((type) => ({
        value: type,
        label: texts.text(`manualMeasurementDialog.${measurementGroups[type].label}`),
      }))}
      initialValues={selectedTypes}
      keepText={texts.text('fullHistoryScreen.select')}
      onKeep={onTypesSelected}
    />
  );
}
