import type { MeasuringPrompts } from '../domain/measuring_prompts';

export const measuringPrompts: MeasuringPrompts = {
  alert() {},
  explainPermissions: async () => true,
};
