import type { Account } from '../data/account';
import type { PlatformData } from '../data/platform_data';
import { Refusal } from './refusal';

const carers = ['FCT', 'ICT', 'SUP', 'VOL'];

interface Viewer {
  data: PlatformData;
  account: Account;
  profile: string;
  idInstitution: number;
}

/** The patients that a carer follows: those of the institution for which the carer acts. */
export function patientsOf({ data, profile, idInstitution }: Viewer) {
  if (!carers.includes(profile)) throw new Refusal(403, `the profile "${profile}" follows no patients`);
  return data.accounts.filter((each) => ['USR', 'INS'].some((code) => each.isIn(code, idInstitution)));
}

/** The person with this user name, if the signed-in user may see that person's data. */
export function personInView(viewer: Viewer, username: string): Account {
  if (viewer.account.username === username) return viewer.account;
  const patient = carers.includes(viewer.profile)
    ? patientsOf(viewer).find((each) => each.username === username)
    : undefined;
  if (!patient) throw new Refusal(403, `${viewer.account.username} may not see the data of this person`);
  return patient;
}

/** Surveys and help videos are given to patients by professionals alone. */
export function assignedBy(profile: string) {
  if (profile !== 'FCT') throw new Refusal(403, `the profile "${profile}" assigns nothing`);
}
