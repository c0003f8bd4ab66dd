import { CurrentStream } from '@/utils/event_stream';
import type { Battery, BatteryStatus } from './battery';

interface BatteryManager extends EventTarget {
  /** From 0 to 1. */
  level: number;
  charging: boolean;
}

function followBattery() {
  const status = new CurrentStream<BatteryStatus | null>(null);
  const { getBattery } = navigator as { getBattery?: () => Promise<BatteryManager> };
  getBattery?.call(navigator).then((manager) => {
    const update = () => status.add({ level: Math.round(manager.level * 100), isCharging: manager.charging });
    manager.addEventListener('levelchange', update);
    manager.addEventListener('chargingchange', update);
    update();
  }, console.warn);
  return status;
}

/** Asked for only where somebody follows it. */
export function browserBattery(): Battery {
  let status: Battery['status'] | undefined;
  return {
    get status() {
      status ??= followBattery();
      return status;
    },
  };
}
