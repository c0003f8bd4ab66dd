import { useLocalizations } from '@/core/domain/use_controller';
import { ReadingsList, withNotesLast } from './readings_list';
import { useAddMeasurement } from './use_add_measurement';

/** What is about to be sent: the person ticks what a note belongs to. */
export function AddMeasurementCommentPage() {
  const { devices, readings, patientName } = useAddMeasurement();
  const texts = useLocalizations();
  return (
    <div className="flex min-h-0 grow flex-col px-20">
      <h1 className="py-12 font-semibold text-16">
        {patientName && <span className="block pb-12 font-bold text-18">{patientName}</span>}
        {texts.text('measurementScreen.addNotesToMeasurements')}
      </h1>
      <ReadingsList
        rows={withNotesLast(
          readings.measurementsToSend.map((reading, index) => ({
            reading,
            isSelected: reading.shouldAddComment,
            onTap: () => readings.toggleShouldAddComment(index),
          })),
          devices,
        )}
      />
    </div>
  );
}
