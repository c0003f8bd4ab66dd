import { rootNavigator } from '@/core/navigation/navigator';
import { PassiveModeHelper } from '@/core/passive/passive_mode_helper';
import { rememberPerson } from '@/core/session/remember_person';
import { sessionManager } from '@/core/session/session_manager';
import * as Utils from '@/utils/utils';
import { askToResume, explainPassiveMode, tellProblem } from './ask_for_passive_mode';

/**
 * For home: whoever uses passive mode is offered to start it where it isn't running, once it is known that they do, and also
 * when they turn from a carer into a patient. Answers the function that ends the waiting.
 */
export function offerPassiveMode(): () => void {
  const offer = () => void passiveModePermissionDialog().catch(Utils.logFailure);
  let isWaiting = false;
  const stopFollowing = sessionManager.profileSwitched.listen(() => {
    if (isWaiting) return;
    isWaiting = true;
    // They are still on their way back through the menu, and the next step back would answer the question.
    void rootNavigator.nothingElseIsOpen().then(() => {
      isWaiting = false;
      offer();
    });
  });
  if (sessionManager.arePreferencesKnown) {
    offer();
    return stopFollowing;
  }
  const stopWaiting = sessionManager.preferencesLoaded.listen(() => {
    stopWaiting();
    offer();
  });
  return () => {
    stopFollowing();
    stopWaiting();
  };
}

async function passiveModePermissionDialog() {
  const isRunning = await PassiveModeHelper.isRunning;
  const { passiveModePreferenceSync } = sessionManager.featurePreferences;
  void Utils.log(
    `PassiveMode status at startup, passiveModeIsActive:${passiveModePreferenceSync} isRunning:${isRunning}`,
  );
  // The others have no switch to end it again.
  const isTheirs = passiveModePreferenceSync && sessionManager.hasProfile(['USR']);
  if (!isTheirs || isRunning || PassiveModeHelper.isRefusedHere) return;
  const isWished = await askToResume();
  if (isWished === false) return PassiveModeHelper.refuseHere();
  if (!isWished || !(await explainPassiveMode())) return;
  const person = rememberPerson();
  const problem = await PassiveModeHelper.setPassiveMode();
  if (problem && person.isSignedIn()) await tellProblem(problem);
}
