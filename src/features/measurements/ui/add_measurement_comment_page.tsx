import { useLocalizations } from '@/core/domain/use_controller';
import { AddMeasurementCard } from './add_measurement_card.widget';
import { useAddMeasurement } from './use_add_measurement';

/** What is about to be sent: the person ticks what a note belongs to. */
export function AddMeasurementCommentPage() {
  const { readings } = useAddMeasurement();
  const texts = useLocalizations();
  return (
    <div className="flex min-h-0 grow flex-col px-20">
      <h1 className="py-12 font-semibold text-16">
        {texts.text('measurementScreen.addNotesToMeasurements')}
      </h1>
      <div className="min-h-0 grow overflow-y-auto">
        {readings.measurementsToSend.map((reading, index) => (
          <AddMeasurementCard
            // The order never changes, and two readings can be alike.
            // biome-ignore lint/suspicious/noArrayIndexKey: see above.
            key={index}
            measurement={reading}
            selected={reading.shouldAddComment}
            onTap={() => readings.toggleShouldAddComment(index)}
          />
        ))}
      </div>
    </div>
  );
}
