import { type InstanceName, people } from '../people';
import { Account } from './account';
import { type CareTask, carePlan } from './care_plan';

/** An outcome that someone sent for a task. */
export interface Completion {
  idTask: number;
  periodIndex: number;
  done: boolean;
  expired: boolean;
  observations: string;
  username: string;
  at: string;
}

/** An e-mail or text message that the platform sent to someone. */
export interface Message {
  username: string;
  method: 'EMAIL' | 'SMS';
  text: string;
}

/** Everything that one instance of the platform holds. Built anew, it is the same on every day. */
export class PlatformData {
  readonly accounts: Account[];
  readonly tasks: CareTask[];
  /** In the order in which they arrived. */
  readonly completions: Completion[] = [];
  readonly messages: Message[] = [];

  constructor(instance: InstanceName, today = new Date()) {
    this.accounts = people.filter((person) => person.instance === instance).map((each) => new Account(each));
    this.tasks = instance === 'rosewood' ? carePlan(today) : [];
  }

  account(username: string) {
    return this.accounts.find((account) => account.username === username);
  }
}
