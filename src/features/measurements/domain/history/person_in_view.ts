import { sessionManager } from '@/core/session/session_manager';

/** The user name of the patient whom a carer has opened, or one's own. */
export function usernameInView(): string {
  const { selectedPatient, credentials } = sessionManager;
  return (selectedPatient ?? credentials).username ?? '';
}
