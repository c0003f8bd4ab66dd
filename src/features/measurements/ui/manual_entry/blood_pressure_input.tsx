import { SimpleInput } from './simple_input';

/** The upper and the lower pressure. */
export const BloodPressureInput = () => (
  <div className="flex gap-56 pr-48">
    <SimpleInput position={0} />
    <SimpleInput position={1} />
  </div>
);
