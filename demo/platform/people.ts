import type { PlatformData } from '../data/platform_data';

/** A person as the creator of a task or reminder. */
export function personSummary(data: PlatformData, username: string) {
  const { idEntity, person, profile } = data.account(username)!;
  return { name: person.name, idEntity, imageUrl: profile.imgUrl, username };
}
