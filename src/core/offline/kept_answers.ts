import { sessionManager } from '@/core/session/session_manager';
import { whileStored } from '@/core/session/stored_credentials';
import { anything, integer, mapOf, nested, omittable, record, text, withDefault } from '@/models/record';
import { NetworkResponseModel } from '@/network/network_response.model';
import { isReplaceable } from '@/network/response_cache';
import * as Utils from '@/utils/logging';
import { clearKeptAnswer, type KeptAnswerName, openKeptAnswers } from './offline_box';
import { ActingRole, RequestOwner } from './offline_request.model';
import { presentRole, signedInOwner } from './signed_in_person';

const dayMs = 24 * 60 * 60_000;
/** After this time a change has reached the server, or never will. */
const underWayMs = 30_000;

class KeptAnswer extends record({
  owner: nested(() => RequestOwner),
  role: nested(() => ActingRole),
  /** In epoch milliseconds. */
  askedAt: integer,
  data: anything,
}) {}

class Entry extends record({
  answer: omittable(nested(() => KeptAnswer)),
  /** Another one after each change that an earlier answer doesn't know. */
  version: withDefault(text, ''),
  /** When each change set out that has no answer yet. */
  underWay: withDefault(mapOf(integer), {}),
}) {
  /** An answer from before the change is of no use any more. */
  changed(change: (underWay: Entry['underWay']) => Entry['underWay']) {
    const isUnderWay = ([_, since]: [string, number]) => Date.now() - since < underWayMs;
    const underWay = Object.fromEntries(Object.entries(change(this.underWay)).filter(isUnderWay));
    return new Entry({ version: crypto.randomUUID(), underWay });
  }

  /** Unless it was asked for before a change, or before what is there. */
  withAnswer(answer: KeptAnswer, version: string) {
    const isChanging = Object.values(this.underWay).some((since) => answer.askedAt - since < underWayMs);
    const isLate = this.answer && answer.askedAt < this.answer.askedAt && this.answer.askedAt <= Date.now();
    return version !== this.version || isChanging || isLate ? this : this.copyWith({ answer });
  }
}

/** Stands in for an answer that didn't come. */
export class KeptResponse extends NetworkResponseModel {
  constructor(
    data: unknown,
    /** In epoch milliseconds. */
    readonly askedAt: number,
    readonly version: string,
  ) {
    // Each change that the server takes makes what is kept go: nothing of that is missing here.
    super(304, data, Number.POSITIVE_INFINITY);
  }
}

/** What the client has to know of such a question. */
export interface AskingOptions {
  isKept?: boolean;
  role?: ActingRole;
}

/**
 * The last answer to one question about a patient's own data, on the phone's disk: for who opens the application without
 * a network. Nothing is kept for carers, whose answers name patients.
 */
export class KeptAnswers {
  private lastChange: Promise<void> = Promise.resolve();

  constructor(
    private readonly name: KeptAnswerName,
    /** Null for an answer that is of use at any age. */
    private readonly maxAgeMs: number | null,
  ) {}

  /**
   * The server's answer about this person, or the kept one where none comes. It takes the place of one in the client's
   * memory, which doesn't hear of what other windows change. `canBeKept` is asked once the answer is there.
   */
  async ask(
    username: string,
    request: (options: AskingOptions) => Promise<NetworkResponseModel>,
    canBeKept: () => Promise<boolean> = async () => true,
  ): Promise<NetworkResponseModel> {
    const { credentials } = sessionManager;
    const isPatient = username === credentials.username && sessionManager.hasProfile(['USR', 'INS']);
    const asker = { owner: signedInOwner(), role: presentRole() };
    await this.lastChange;
    const before = isPatient && (await this.read());
    if (!before) return request({});
    const askedAt = Date.now();
    const response = await request({ isKept: false, role: asker.role });
    if (isReplaceable(response.statusCode)) return (await this.find(asker)) ?? response;

    // The sign-in page of a guest network is no list.
    if (response.isSuccess && Array.isArray(response.data)) {
      const answer = new KeptAnswer({ ...asker, askedAt, data: response.data });
      const keep = async () => {
        if (await canBeKept()) await this.keep(answer, before.version, credentials.refreshToken);
      };
      keep().catch(Utils.logFailure);
    }
    return response;
  }

  /** Nothing has changed since, in any window. */
  async isCurrent({ version }: KeptResponse): Promise<boolean> {
    return (await this.read())?.version === version;
  }

  /** After a change. Once it resolves, no answer from before is on the disk, nor comes there from another window. */
  forget() {
    return this.change((underWay) => underWay);
  }

  /**
   * For a change that the server may know before its answer is here: the phone can be switched off in between. No answer
   * is kept that was asked for meanwhile.
   */
  async whileChanging<T>(work: () => Promise<T>): Promise<T> {
    const id = crypto.randomUUID();
    await this.change((underWay) => ({ ...underWay, [id]: Date.now() }));
    try {
      return await work();
    } finally {
      await this.change(({ [id]: _, ...others }) => others);
    }
  }

  private change(change: Parameters<Entry['changed']>[0]) {
    this.lastChange = this.store(change);
    return this.lastChange;
  }

  private async store(change: Parameters<Entry['changed']>[0]) {
    try {
      const box = await openKeptAnswers();
      await box.update(this.name, (stored) => entryOf(stored).changed(change).toJson());
    } catch (error) {
      Utils.logFailure(error);
      // A full disk has no room for the change, but lets go of what it holds.
      await clearKeptAnswer(this.name).catch(Utils.logFailure);
    }
  }

  /** Only in the session that has asked: after a logout nothing of its person comes back. */
  private async keep(answer: KeptAnswer, version: string, refreshToken: string | null) {
    const box = await openKeptAnswers();
    await whileStored(refreshToken, () =>
      box.update(this.name, (stored) => entryOf(stored).withAnswer(answer, version).toJson()),
    );
  }

  private async find({ owner, role }: Pick<KeptAnswer, 'owner' | 'role'>) {
    const { answer, version = '' } = (await this.read()) ?? {};
    if (!answer?.owner.equals(owner) || !answer.role.equals(role)) return null;
    const ageMs = Date.now() - answer.askedAt;
    const isOfUse = this.maxAgeMs === null || (ageMs >= 0 && ageMs < this.maxAgeMs);
    return isOfUse ? new KeptResponse(answer.data, answer.askedAt, version) : null;
  }

  /** Null when the disk can't be read. */
  private async read(): Promise<Entry | null> {
    try {
      const box = await openKeptAnswers();
      return entryOf(await box.get(this.name));
    } catch (error) {
      Utils.logFailure(error);
      return null;
    }
  }
}

function entryOf(stored: unknown): Entry {
  try {
    return Entry.fromJson(stored ?? {});
  } catch (error) {
    Utils.logFailure(error);
    return new Entry({});
  }
}

/** The devices with which a patient measures. */
export const keptDevices = new KeptAnswers('devices', null);

/** What is due for a patient in the week around today. */
export const keptTasks = new KeptAnswers('tasks', dayMs);
