import { rootNavigator } from '@/core/navigation/navigator';
import type { MeasurementModel } from '@/models/measurement.model';

/** Shows how the measurements of this one's kind have gone. */
export const openHistory = (lastMeasurement: MeasurementModel) =>
  void rootNavigator.pushNamed('/measurement_history_screen', { lastMeasurementKey: lastMeasurement });
