import { isToday, startOfDay } from 'date-fns';
import * as Utils from '@/utils/utils';
import { ByteReader } from '../../utils/byte_utils';
import { XiaomiActivityFileId } from './activity_file_id';
import type { ActivityFile, Period } from './activity_files';
import { type Command, type CommandToSend, group } from './messages/command';

/** Subtypes of the commands that ask for files. */
const request = { today: 1, past: 2, file: 3 };

/** By the subtype with which the band confirms them. */
const settings: Record<number, string | undefined> = {
  0: 'user info',
  9: 'spo2',
  11: 'heart rate',
  13: 'standing reminder',
  15: 'stress',
  22: 'goal notification',
  36: 'vitality score',
  43: 'goals config',
};
/** Subtypes of what the band tells by itself and nobody reads. */
const unread = [8, 10, 12, 14, 21, 26, 30, 35, 42, 47];

/** Before its content a file repeats its id, and a zero; a checksum follows. */
const contentStart = 8;
const checksumLength = 4;

interface Surroundings {
  send(command: CommandToSend): Promise<void>;
  log(message: string): void;
  updateProgress(percent: number): void;
  /** When a part is missing, nothing of the whole can be told. */
  giveUp(reason: string): void;
}

/** Fetches the files in which the band has noted what is to be told, one after the other. */
export class MiBand8Health {
  /** Until the last file has come. */
  fetching = false;
  readonly files: ActivityFile[] = [];
  /** The first day of which files are wanted, and of which nights are. */
  private firstDay = { ofNotes: new Date(0), ofNights: new Date(0) };
  /** Those whose ids were told, in this order. */
  private fetchQueue: readonly XiaomiActivityFileId[] = [];
  private fetchingQueueMaxSize = 0;
  /** The subtype of the question that the band has not answered yet. */
  private asked: number | null = null;
  /** The parts that have come of the file that is on its way. */
  private parts: Uint8Array[] = [];

  constructor(private readonly surroundings: Surroundings) {}

  async fetchActivity({ since, sleepSince, sleepFile }: Omit<Period, 'until'>) {
    this.fetching = true;
    this.firstDay = { ofNotes: startOfDay(since), ofNights: startOfDay(sleepFile ?? sleepSince) };
    this.surroundings.log(`Fetch Activity since ${since}, sleep since ${sleepSince}`);
    await this.ask(request.today, { activitySyncRequestToday: { unknown1: 0 } });
  }

  handleHealthCommand({ subtype, status, health }: Command) {
    const { log } = this.surroundings;
    if (subtype === request.today || subtype === request.past) {
      if (subtype === this.asked) this.handleActivityFetchResponse(subtype, health.activityRequestFileIds);
    } else if (settings[subtype]) {
      log(`Got ${settings[subtype]} set ack, status=${status}`);
    } else if (!unread.includes(subtype)) {
      log(`Unknown health command ${subtype}`);
    }
  }

  /** Gets null for a part that did not arrive whole. */
  handleActivityBytes(bytes: Uint8Array | null) {
    const { log, giveUp } = this.surroundings;
    if (this.asked !== request.file) return;
    if (!bytes || bytes.length < 4) return giveUp('A part of a file was lost');
    const reader = new ByteReader(bytes, true);
    const [count, number] = [reader.getInt16(), reader.getInt16()];
    this.parts.push(reader.getRemaining());
    log(`Got activity chunk ${number} of ${count}`);
    if (number !== this.parts.length) return giveUp('A part of a file is missing');
    if (number < count) return;
    this.keepFile(new Uint8Array(this.parts.splice(0).flatMap((part) => [...part])));
    this.fetchNextInQueue();
  }

  private keepFile(file: Uint8Array) {
    const { log } = this.surroundings;
    const end = file.length - checksumLength;
    if (end <= contentStart) return log(`Activity data length of ${file.length} is too short`);
    const id = XiaomiActivityFileId.from(new ByteReader(file, true));
    this.files.push({ id, content: file.slice(contentStart, end) });
  }

  private handleActivityFetchResponse(subtype: number, bytes: Uint8Array) {
    const { log, giveUp } = this.surroundings;
    const ids = XiaomiActivityFileId.listFrom(bytes);
    if (!ids) return giveUp(`The ids have ${bytes.length} bytes, which is not a multiple of 7`);
    log(`Got ${ids.length} activity file IDs: ${ids.join(', ')}`);
    this.fetchQueue = [...this.fetchQueue, ...ids.filter((id) => this.isWanted(id))];
    this.fetchingQueueMaxSize = this.fetchQueue.length;
    const hasAll = subtype === request.past || Object.values(this.firstDay).every((day) => isToday(day));
    if (hasAll) this.fetchNextInQueue();
    else this.ask(request.past).catch(Utils.logFailure);
  }

  /** Files of the first day are wanted whole: a file does not say when it ends. */
  private isWanted(id: XiaomiActivityFileId) {
    const firstDay = this.firstDay[id.kind === 'sleep' ? 'ofNights' : 'ofNotes'];
    const isKnown = this.fetchQueue.some((other) => String(other.toBytes()) === String(id.toBytes()));
    return id.detailType === 0 && id.version > 0 && id.timestamp >= firstDay && !isKnown;
  }

  private fetchNextInQueue() {
    const [next, ...others] = this.fetchQueue;
    this.fetchQueue = others;
    if (next) {
      this.ask(request.file, { activityRequestFileIds: next.toBytes() }).catch(Utils.logFailure);
    } else {
      this.fetching = false;
    }
    if (this.fetchingQueueMaxSize === 0) return;
    const share = 1 - others.length / this.fetchingQueueMaxSize;
    this.surroundings.updateProgress(Math.floor(share * 80) + 10);
  }

  private async ask(subtype: number, health?: CommandToSend['health']) {
    this.asked = subtype;
    await this.surroundings.send({ type: group.health, subtype, health });
  }
}
