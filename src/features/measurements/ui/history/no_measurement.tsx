import { useLocalizations } from '@/core/domain/use_controller';

/** Stands in place of the chart of a period in which nothing was measured. */
export function NoMeasurement() {
  const texts = useLocalizations();
  return (
    <p className="grid h-220 place-items-center px-20 text-center font-semibold">
      {texts.text('measurementHistory.noMeasurement')}
    </p>
  );
}
