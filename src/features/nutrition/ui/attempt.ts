import type { AppLocalizations } from '@/core/localization/app_localizations';
import { rememberPerson } from '@/core/session/remember_person';
import { MessageType } from '@/core/ui/message_type';
import * as Utils from '@/utils/utils';

/** Says so when a change could not be made; answers whether it was. */
export async function attempt(change: Promise<void>, texts: AppLocalizations): Promise<boolean> {
  const person = rememberPerson();
  try {
    await change;
    return true;
  } catch {
    // The repository has logged it.
    if (!person.isReplaced())
      await Utils.showMessageDialog(texts.text('nutrition.add.error'), MessageType.error);
    return false;
  }
}
