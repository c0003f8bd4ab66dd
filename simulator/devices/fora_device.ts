import type { Characteristic } from '@/platform/bluetooth/bluetooth_central';
import { sumOf } from './bytes';
import { EmulatedDevice, gattService } from './emulated_device';

export const control: Characteristic = {
  service: '00001523-1212-efde-1523-785feabcd123',
  characteristic: '00001524-1212-efde-1523-785feabcd123',
};

export const controlService = gattService(control.service, { [control.characteristic]: ['write', 'notify'] });

/** A frame of the device's own: its end differs from that of the phone's frames. */
export function frame(code: number, ...data: number[]) {
  const bytes = [0x51, code, ...data, 0xa5];
  return [...bytes, sumOf(bytes)];
}

/** The code of a command, or null for bytes that are none. */
function commandIn(bytes: number[]): number | null {
  const isCommand = bytes[0] === 0x51 && bytes.at(-2) === 0xa3 && bytes.at(-1) === sumOf(bytes.slice(0, -1));
  return isCommand ? bytes[1] : null;
}

/** A device of the family: it can be switched off by the phone. */
export abstract class ForaDevice<Quantity extends string> extends EmulatedDevice<Quantity> {
  protected override answerWrite(_at: Characteristic, bytes: number[]) {
    const command = commandIn(bytes);
    if (command === 0x50) this.switchOff();
    else if (command !== null) this.answerCommand(command);
  }

  protected answerCommand(_command: number) {}
}
