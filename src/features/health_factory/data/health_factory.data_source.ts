import { register } from '@/core/injection/get_it';
import { platform } from '@/platform/platform';
import { MeasurementConstants } from '@/resources/measurement_constants';

/** Reads what Google Fit has measured. */
export class HealthFactoryDataSource {
  getHealthData = (start: Date, end: Date) =>
    platform.googleFit.getHealthData(MeasurementConstants.supportedTypes, start, end);

  getTotalStepsInInterval = (start: Date, end: Date) => platform.googleFit.getTotalSteps(start, end);
}

register(HealthFactoryDataSource, () => new HealthFactoryDataSource());
