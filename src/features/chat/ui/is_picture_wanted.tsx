import { appLocalizations } from '@/core/localization/app_localizations';
import { rootNavigator } from '@/core/navigation/navigator';
import { TwoAnswersDialog } from '@/core/ui/two_answers.dialog';

async function canBeShown(picture: File) {
  const image = new Image();
  image.src = URL.createObjectURL(picture);
  try {
    await image.decode();
    return true;
  } catch {
    // What this phone can't show, hardly any other can.
    return false;
  } finally {
    URL.revokeObjectURL(image.src);
  }
}

/** Some phones take photographs in a form that others can't open: whoever sends one hears of it before. */
export async function isPictureWanted(picture: File) {
  if (await canBeShown(picture)) return true;
  const texts = appLocalizations;
  const isWanted = await rootNavigator.showDialog<boolean>(() => (
    <TwoAnswersDialog
      question={texts.text('chatScreen.pictureUnreadable')}
      answers={[
        { value: false, text: texts.text('chatScreen.dontSend') },
        { value: true, text: texts.text('chatScreen.sendAllTheSame') },
      ]}
    />
  ));
  return isWanted === true;
}
