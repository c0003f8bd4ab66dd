import { ManualButtonWidget } from './manual_entry/manual_button.widget';
import { MeasurementsWidget } from './measurements_list';
import { MeasuringStatus } from './measuring_status';

/** Where measurements come in: from devices and by hand. */
export const AddMeasurementPage = () => (
  <div className="flex min-h-0 grow flex-col px-20">
    <MeasuringStatus />
    <ManualButtonWidget />
    <MeasurementsWidget />
  </div>
);
