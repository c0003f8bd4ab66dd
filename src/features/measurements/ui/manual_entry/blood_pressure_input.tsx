import { SimpleInput } from './simple_input';

/** The upper and the lower pressure. */
export const BloodPressureInput = () => (
  <div className="flex gap-32">
    <SimpleInput position={0} unitPlace="above" />
    <SimpleInput position={1} unitPlace="above" />
  </div>
);
