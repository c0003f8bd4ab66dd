import type { Reading } from './generic_device.model';
import { NotifyingDeviceModel } from './notifying_device.model';
import { UuidHandler } from './uuid_handler';

// Devices that tell in one frame what they measured: by themselves, or as the answer to a fixed command.

const bigEndian = (high: number, low: number) => high * 256 + low;

const alphamed = {
  service: UuidHandler.alphamedService,
  characteristic: UuidHandler.alphamedCharacteristic,
};

export class AlphagomedU807Model extends NotifyingDeviceModel {
  protected readonly source = alphamed;

  protected decode(frame: Uint8Array): Reading[] | null {
    if (frame.length < 8) return null;
    const [, , , systolic, diastolic, pulse] = frame;
    return [{ SYS: `${systolic}`, DIAS: `${diastolic}` }, { BHR: `${pulse}` }];
  }
}

/** After a measurement that failed, this thermometer waits for the next one. */
export class AlphamedUFR102Model extends NotifyingDeviceModel {
  protected readonly source = alphamed;

  protected decode(frame: Uint8Array): Reading[] | null {
    if (frame.length < 8) return null;
    const [, , unit, outcome, high, low] = frame;
    if (outcome === 0) this.log("Measurement not valid: 'object mode' activated! Please repeat.");
    if (outcome === 0x81 || outcome === 0x82) this.log('Error: temperature out of borders! Please repeat.');
    if (outcome !== 1) return null;
    const temperature = bigEndian(high, low) / 10;
    const isInFahrenheit = unit === 0x15;
    const celsius = isInFahrenheit ? ((temperature - 32) * 5) / 9 : temperature;
    return [{ BTV: celsius.toFixed(2) }];
  }
}

export class AOJ20AModel extends NotifyingDeviceModel {
  static readonly aoj20aControlCharacteristic = '0000ffe2-0000-1000-8000-00805f9b34fb';

  protected readonly source = {
    service: UuidHandler.aojService,
    characteristic: UuidHandler.aojControlCharacteristic,
  };
  protected override readonly requests = [
    {
      at: { service: UuidHandler.aojService, characteristic: AOJ20AModel.aoj20aControlCharacteristic },
      bytes: new Uint8Array([0xaa, 0x01, 0xc1, 0, 0, 0, 0, 0xc2]),
    },
  ];

  protected decode(frame: Uint8Array): Reading[] | null {
    if (frame.length < 6) return null;
    return [{ BTV: (bigEndian(frame[4], frame[5]) / 100).toFixed(2) }];
  }
}

export class JpdFR409Model extends NotifyingDeviceModel {
  static readonly jpdFr409ControlCharacteristic = '0000fff2-0000-1000-8000-00805f9b34fb';

  protected readonly source = {
    service: UuidHandler.jpdService,
    characteristic: UuidHandler.jpdCharacteristic,
  };
  protected override readonly requests = [
    {
      at: { service: UuidHandler.jpdService, characteristic: JpdFR409Model.jpdFr409ControlCharacteristic },
      bytes: new Uint8Array([0xaa, 0x01, 0xd1, 0, 0x05]),
    },
  ];

  protected decode(frame: Uint8Array): Reading[] | null {
    if (frame.length < 4) return null;
    return [{ BTV: (bigEndian(frame[2], frame[3]) / 100).toFixed(2) }];
  }
}

export class BiolandG427BModel extends NotifyingDeviceModel {
  protected readonly source = {
    service: UuidHandler.biolandService,
    characteristic: UuidHandler.biolandCharacteristic,
  };
  protected override readonly requests = [
    {
      at: { service: UuidHandler.biolandService, characteristic: UuidHandler.biolandControlCharacteristic },
      bytes: new Uint8Array([0x5a, 0x0a, 0x03, 0x10, 0x05, 0x02, 0x0f, 0x21, 0x3b, 0xeb]),
    },
  ];

  protected decode(frame: Uint8Array): Reading[] | null {
    if (frame.length !== 12) return null;
    return [{ BGV: (frame[9] + 256 * frame[10]).toFixed(2) }];
  }
}
