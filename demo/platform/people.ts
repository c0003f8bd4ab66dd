import type { Account } from '../data/account';
import type { PlatformData } from '../data/platform_data';

/** A person as the creator of a task or reminder. */
export function personSummary(data: PlatformData, username: string) {
  const { idEntity, person, profile } = data.account(username)!;
  return { name: person.name, idEntity, imageUrl: profile.imgUrl, username };
}

/** A patient who has, or could get, a survey or a help video. */
export const patientSummary = ({ idEntity, person, profile, username }: Account) => ({
  idEntity,
  name: person.name,
  username,
  imgUrl: profile.imgUrl,
  institutionName: Object.values(person.institutions).flat()[0]?.name ?? null,
});
