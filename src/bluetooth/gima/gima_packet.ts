import { getISODay } from 'date-fns';
import { GimaSerialInputHandler } from './gima_serial_input_handler';

export const GimaPacketType = {
  version: 0x11,
  clock: 0x33,
  communication: 0x55,
  transfer: 0x66,
  fileBlock: 0xaa,
  trace: 0xdd,
  heartbeat: 0xff,
};

/** What the ECG recorder and the phone tell each other. */
export class GimaPacket {
  constructor(
    readonly type: number,
    readonly payload: readonly number[] = [0],
  ) {}

  static fromFrame([, type, , ...payload]: readonly number[]): GimaPacket {
    const Packet = packets[type] ?? GimaPacket;
    return new Packet(type, payload);
  }

  toFrame() {
    return GimaSerialInputHandler.stuffRequest(this.type, this.payload);
  }

  /** What the log needs to know of it. */
  describe(): string[] {
    return [];
  }

  /** A packet that is too short for what it should say can't be read. */
  protected byteAt(position: number): number {
    const byte = this.payload[position];
    if (byte === undefined) throw new Error(`${this.constructor.name} has no byte ${position}`);
    return byte;
  }
}

export class PacketQueryVersion extends GimaPacket {
  override describe() {
    return [
      `getSoftwareVersion: ${this.byteAt(0)}`,
      `getHardwareVersion: ${this.byteAt(1)}`,
      `getCalculatedVersion: ${this.byteAt(2)}`,
    ];
  }
}

export class PacketTimeSync extends GimaPacket {
  static fromDate(date: Date) {
    const year = date.getFullYear();
    const clock = [date.getSeconds(), date.getMinutes(), date.getHours()];
    const sundayFirst = (getISODay(date) % 7) + 1;
    const day = [date.getDate(), date.getMonth() + 1, year & 0xff, year >> 8, sundayFirst];
    return new PacketTimeSync(GimaPacketType.clock, [...clock, ...day]);
  }

  override describe() {
    const [second, minute, hour, date, month, low, high] = [0, 1, 2, 3, 4, 5, 6].map((at) => this.byteAt(at));
    return [`${date}/${month}/${low + 256 * high} ${hour}:${minute}:${second}`];
  }
}

export class PacketConfCommunication extends GimaPacket {
  override describe() {
    const [filterMode, transmissionType] = [this.byteAt(1) & 1, this.byteAt(3) >> 7];
    return [`device model:${this.byteAt(0)} filter:${filterMode} transmission:${transmissionType}`];
  }
}

export class PacketConfTransfer extends GimaPacket {
  override describe() {
    return [`transfer version:${this.byteAt(0)}`];
  }
}

/** One block of a stored recording; an empty one ends it. */
export class PacketDataSegmentTransfer extends GimaPacket {
  static fromSequenceNumberAck(sequenceNumber: number) {
    return new PacketDataSegmentTransfer(GimaPacketType.fileBlock, [sequenceNumber & 0xff, 0]);
  }

  getSequenceNumber() {
    return this.byteAt(0);
  }

  getDataBlock() {
    return this.payload.slice(1);
  }

  override describe() {
    return [`seq:${this.getSequenceNumber()} size:${this.getDataBlock().length}`];
  }
}

const gains: Record<number, number> = { 0: 0.5, 16: 1, 32: 2, 64: 4 };

/** Some samples of a recording that is being made. */
export class PacketDataSegmentTracing extends GimaPacket {
  /** From 0 to 255, and then from 0 again. */
  getSequenceNumber() {
    return this.byteAt(0);
  }

  /** 2 while samples come, 5 at the end. */
  getStatusStage() {
    return this.byteAt(3) & 0x0f;
  }

  /** No finger is on the recorder. */
  getECGLeadOff() {
    return this.byteAt(5) >> 7 === 1;
  }

  /** From 0 to 4095. */
  getECG(): number[] {
    const count = Math.max(0, Math.floor((this.payload.length - 6) / 2));
    return Array.from({ length: count }, (_, index) => {
      const [low, high] = this.payload.slice(6 + 2 * index);
      return low + 256 * (high & 0x0f);
    });
  }

  override describe() {
    const [status, signal] = [this.byteAt(3), this.byteAt(5)];
    return [
      `seq:${this.getSequenceNumber()} amp:${gains[this.byteAt(2)] ?? 1} channel:${status >> 6}` +
        `measure:${(status >> 4) & 3} stage:${this.getStatusStage()} lead_off:${signal >> 7}data_struct:${signal & 7}`,
      `[${this.getECG().join(', ')}]`,
    ];
  }
}

/** Keeps the recorder from closing the connection. */
export class PacketHeartbeat extends GimaPacket {}

/** Those that the recorder sends. */
const packets: Record<number, typeof GimaPacket> = {
  [GimaPacketType.version]: PacketQueryVersion,
  [GimaPacketType.clock]: PacketTimeSync,
  [GimaPacketType.communication]: PacketConfCommunication,
  [GimaPacketType.transfer]: PacketConfTransfer,
  [GimaPacketType.fileBlock]: PacketDataSegmentTransfer,
  [GimaPacketType.trace]: PacketDataSegmentTracing,
};
