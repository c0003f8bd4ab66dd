import type { Characteristic } from '@/platform/bluetooth/bluetooth_central';
import { pause } from '@/utils/waiting';
import { lowAndHigh, standard } from './bytes';
import { EmulatedDevice, gattService } from './emulated_device';

const toPhone: Characteristic = { service: standard('fff0'), characteristic: standard('fff1') };
const fromPhone: Characteristic = { service: standard('fff0'), characteristic: standard('fff2') };

/** Without a sign of life from the phone for so long, the recorder lets go. */
const patienceMs = 5000;
/** A block that was not acknowledged by then is sent again. */
const acknowledgementMs = 1000;

const samplesPerSecond = 150;
const samplesPerPacket = 25;

const checksumTable = Array.from({ length: 256 }, (_, start) => {
  let sum = start;
  for (let bit = 0; bit < 8; bit += 1) sum = (sum >>> 1) ^ (sum & 1 ? 0x8c : 0);
  return sum;
});
const checksum = (bytes: number[]) => bytes.reduce((sum, byte) => checksumTable[sum ^ byte], 0);

function frame(type: number, ...payload: number[]) {
  const bytes = [0xa5, type, payload.length, ...payload];
  return [...bytes, checksum(bytes)];
}

/** Where in a heartbeat, how high in millivolts and how broad each wave is. */
const waves = [
  [0.18, 0.12, 0.025],
  [0.27, -0.1, 0.008],
  [0.3, 1.1, 0.01],
  [0.33, -0.25, 0.009],
  [0.55, 0.3, 0.045],
];

function millivolts(second: number, pulse: number) {
  const phase = (second * pulse) / 60;
  const place = phase - Math.floor(phase);
  const heights = waves.map(([middle, height, breadth]) => {
    const distance = (place - middle) / breadth;
    return height * Math.exp(-(distance ** 2) / 2);
  });
  return heights.reduce((sum, height) => sum + height, 0);
}

/** When the finger is lifted, where it is. */
const liftedAtSecond = 3;

/** Twelve bits over 3.3 volts, the heart's signal amplified five hundred times. */
const sampleOf = (voltage: number) => Math.round(((voltage * 500 + 1650) * 4095) / 3300);

/** A recorder for one lead: the heart's trace goes to the phone while it is recorded, or later as a file. */
export class GimaPC80B extends EmulatedDevice<'pulse' | 'seconds' | 'lifted'> {
  name = 'PC80B-BLE';
  reading = { pulse: 68, seconds: 10, lifted: 0 };
  readonly units = { pulse: '/min', seconds: 's', lifted: 's' };
  /** The blocks of a recording that was made without the phone. */
  storedBlocks: number[][] = [];
  protected readonly services = [
    gattService(standard('fff0'), {
      [toPhone.characteristic]: ['notify'],
      [fromPhone.characteristic]: ['write'],
    }),
  ];
  private heardAt = 0;
  private sentBlocks = 0;
  private lastFrame: Promise<void> = Promise.resolve();

  protected override async tellReading() {
    this.lastFrame = Promise.resolve();
    void this.waitForPhone();
    const now = new Date();
    const clock = [now.getSeconds(), now.getMinutes(), now.getHours(), now.getDate(), now.getMonth() + 1];
    await this.send(0x33, ...clock, ...lowAndHigh(now.getFullYear()), now.getDay() + 1);
    await this.send(0x55, 0x80, 0x01, 0, 0x80);
    if (this.storedBlocks.length > 0) await this.send(0x66, 0x01);
    else await this.record();
  }

  protected override async answerWrite(_at: Characteristic, bytes: number[]) {
    const [, type] = bytes;
    if (bytes.at(-1) !== checksum(bytes.slice(0, -1))) return;
    this.heardAt = Date.now();
    if (type === 0x11) await this.send(0x11, 0x12, 0x10, 0x01);
    if (type === 0x66) {
      this.sentBlocks = 0;
      await this.sendBlock();
    }
    if (type === 0xaa && bytes[3] === this.sentBlocks && this.sentBlocks <= this.storedBlocks.length) {
      this.sentBlocks += 1;
      await this.sendBlock();
    }
  }

  private async sendBlock() {
    if (this.sentBlocks > this.storedBlocks.length) {
      this.storedBlocks = [];
      this.hasToldAll = true;
      return;
    }
    const block = this.sentBlocks;
    await this.send(0xaa, block, ...(this.storedBlocks[block] ?? []));
    await pause(acknowledgementMs);
    const isMissing = this.sentBlocks === block && this.storedBlocks.length > 0;
    if (isMissing && this.isConnected) await this.sendBlock();
  }

  /** As long as the person holds the recorder. */
  private async record() {
    const { pulse, seconds, lifted } = this.reading;
    const count = Math.round(seconds * samplesPerSecond);
    for (let first = 0; first < count && this.isConnected; first += samplesPerPacket) {
      const liftedFor = first / samplesPerSecond - liftedAtSecond;
      const isLeadOff = liftedFor >= 0 && liftedFor < lifted;
      const samples = Array.from({ length: Math.min(samplesPerPacket, count - first) }, (_, index) => {
        const signal = isLeadOff ? 0 : millivolts((first + index) / samplesPerSecond, pulse);
        return lowAndHigh(sampleOf(signal));
      });
      await this.sendTrace(2, first / samplesPerPacket, samples.flat(), isLeadOff);
      await pause((1000 * samplesPerPacket) / samplesPerSecond);
    }
    this.hasToldAll = true;
    await this.sendTrace(5, 0, []);
  }

  private sendTrace(stage: number, sequenceNumber: number, samples: number[], isLeadOff = false) {
    return this.send(0xdd, sequenceNumber & 0xff, 0, 0x10, stage, 0, isLeadOff ? 0x80 : 0, ...samples);
  }

  /** The parts of two frames must not mix. */
  private send(type: number, ...payload: number[]) {
    this.lastFrame = this.lastFrame.then(() => this.notifyInParts(toPhone, frame(type, ...payload)));
    return this.lastFrame;
  }

  private async waitForPhone() {
    this.heardAt = Date.now();
    while (this.isConnected) {
      await pause(1000);
      if (Date.now() - this.heardAt > patienceMs) this.hangUp();
    }
  }
}
