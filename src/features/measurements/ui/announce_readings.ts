import { appLocalizations } from '@/core/localization/app_localizations';
import { announce } from '@/core/ui/announcer';
import type { AddMeasurementController } from '../domain/add_measurement.controller';
import type { Readings } from '../domain/listed_readings';
import { readingText } from './reading_text';

/** Until it is ended: reads out what comes in. Of the weeks that a device has noted, only the last moment. */
export function announceReadings(controller: AddMeasurementController): () => void {
  return controller.readings.arrivals.listen((readings) => {
    const newest = newestOf(readings).map((each) =>
      readingText(each, controller.thresholds, appLocalizations),
    );
    const variables = { readingCount: readings.length };
    const isPart = newest.length < readings.length;
    const start = isPart
      ? [appLocalizations.textWithVariables('measurementScreen.newReadings', variables)]
      : [];
    announce([...start, newest.join('. ')].join(' '));
  });
}

/** A monitor takes blood pressure and pulse at one moment. */
function newestOf(readings: Readings): Readings {
  const dates = readings.map(({ date }) => date).sort();
  return readings.filter(({ date }) => date === dates.at(-1));
}
