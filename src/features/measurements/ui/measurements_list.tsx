import { useEffect, useRef } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import type { Readings } from '../domain/collected_readings';
import { AddMeasurementCard } from './add_measurement_card.widget';
import { useAddMeasurement } from './use_add_measurement';

/** What waits to be sent: the person unticks what is not to go. */
export function MeasurementsWidget() {
  const { readings } = useAddMeasurement();
  const texts = useLocalizations();
  const newest = useRef<HTMLSpanElement>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: whatever has just been measured is shown.
  useEffect(() => {
    newest.current!.scrollIntoView({ block: 'nearest' });
  }, [readings.measurements.length]);

  return (
    <div className="min-h-0 grow overflow-y-auto">
      <Section
        readings={readings.measurements}
        onTap={(index) => readings.toggleShouldSendMeasurement(index)}
      />
      <span ref={newest} />
      <Section
        header={texts.text('measurementScreen.googleFitHeader')}
        readings={readings.googleFitMeasurements}
        onTap={(index) => readings.toggleShouldSendGoogleFitMeasurement(index)}
      />
      <Section
        header={texts.text('measurementScreen.healthConnectHeader')}
        readings={readings.healthConnectMeasurements}
        onTap={(index) => readings.toggleShouldSendHealthConnectMeasurement(index)}
      />
    </div>
  );
}

interface SectionProps {
  header?: string;
  readings: Readings;
  onTap: (index: number) => void;
}

function Section({ header, readings, onTap }: SectionProps) {
  if (readings.length === 0) return null;
  return (
    <section>
      {header && <h2 className="pt-16 font-semibold text-16">{header}</h2>}
      {readings.map((reading, index) => (
        <AddMeasurementCard
          // The order never changes, and two readings can be alike.
          // biome-ignore lint/suspicious/noArrayIndexKey: see above.
          key={index}
          measurement={reading}
          selected={reading.shouldSend}
          onTap={() => onTap(index)}
        />
      ))}
    </section>
  );
}
