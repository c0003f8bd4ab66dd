import type { Battery } from './battery';

interface BatteryManager {
  /** From 0 to 1. */
  level: number;
  charging: boolean;
}

const manager = () => (navigator as unknown as { getBattery(): Promise<BatteryManager> }).getBattery();

export const browserBattery: Battery = {
  getLevel: async () => Math.round((await manager()).level * 100),
  isCharging: async () => (await manager()).charging,
};
