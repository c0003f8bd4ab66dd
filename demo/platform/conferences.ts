import type { Account } from '../data/account';
import type { FrameKind, Frames } from './frames';

type Send = (to: Account, frame: object) => number;
/** By a push message, for people whose application is not in front. */
type Notify = (whom: Account, frame: object) => void;
type CallFrame = Frames['videoconference/starting'];

interface Conference {
  id: string;
  caller: Account;
  callee: Account;
  isAnswered: boolean;
  ringing: NodeJS.Timeout;
}

/** The calls that ring or are under way. The platform only passes on what the phones tell each other. */
export class Conferences {
  /** How long a phone rings. */
  ringingMs = 45_000;
  private readonly open = new Set<Conference>();
  private count = 0;

  constructor(
    private readonly send: Send,
    private readonly notify: Notify,
  ) {}

  isBusy(account: Account) {
    return this.of(account) !== undefined;
  }

  /** Several phones can ring for one person; whoever calls twice has given up the first call. */
  start(caller: Account, callee: Account, frame: CallFrame) {
    this.leave(caller);
    this.count += 1;
    const id = `conference-${this.count}`;
    const about = { key: 'videoconference', conferenceID: id, idChat: frame.idChat };
    this.send(caller, { ...about, action: 'pending' });
    const call = { ...frame, conferenceID: id };
    const isBusy = this.isBusy(callee);
    const isHeard = !isBusy && this.send(callee, call) > 0;
    if (!isHeard) this.send(caller, { ...about, action: 'remotenotified' });
    if (isBusy) return;
    if (!isHeard) this.notify(callee, call);
    const conference: Conference = {
      ...{ id, caller, callee, isAnswered: false },
      ringing: setTimeout(() => this.end(conference, 'not_answered', caller, callee), this.ringingMs),
    };
    this.open.add(conference);
  }

  /** What one of the two tells the other. A conference that has ended meanwhile takes nothing more. */
  receive(kind: FrameKind, sender: Account, frame: CallFrame) {
    const conference = this.of(sender);
    const isLate = frame.conferenceID !== '' && frame.conferenceID !== conference?.id;
    if (!conference || isLate) {
      if (kind === 'videoconference/accepted') this.send(sender, { ...frame, action: 'hangedup' });
      return;
    }
    const other = sender === conference.caller ? conference.callee : conference.caller;
    if (kind === 'videoconference/rejected') return this.end(conference, 'rejected', other);
    if (kind === 'videoconference/hangingup') return this.end(conference, 'hangedup', other);
    if (kind === 'videoconference/starting_cancel') return this.end(conference, 'starting_canceled', other);
    if (kind === 'videoconference/accepted') {
      conference.isAnswered = true;
      clearTimeout(conference.ringing);
    }
    this.send(other, frame);
  }

  /** Nobody hears this person any more. */
  leave(account: Account) {
    const conference = this.of(account);
    if (!conference) return;
    const { caller, callee, isAnswered } = conference;
    if (isAnswered) this.end(conference, 'disconnected', account === caller ? callee : caller);
    else if (account === caller) this.end(conference, 'starting_canceled', callee);
    else this.end(conference, 'not_answered', caller);
  }

  close() {
    for (const { ringing } of this.open) clearTimeout(ringing);
    this.open.clear();
  }

  private of(account: Account) {
    return [...this.open].find(({ caller, callee }) => account === caller || account === callee);
  }

  private end(conference: Conference, action: string, ...toTell: Account[]) {
    clearTimeout(conference.ringing);
    this.open.delete(conference);
    const end = { key: 'videoconference', action, conferenceID: conference.id };
    for (const account of toTell) {
      const isMissed = account === conference.callee && !conference.isAnswered;
      if (this.send(account, end) === 0 && isMissed) this.notify(account, end);
    }
  }
}
