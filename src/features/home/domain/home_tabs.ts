import { sessionManager } from '@/core/session/session_manager';

export type HomeTab =
  'summary' | 'health' | 'patients' | 'tasks' | 'notifications' | 'activities' | 'rewards';

interface PatientOptions {
  isGoogleFitEnabled: boolean;
  isGamificationEnabled: boolean;
}

/** The tabs of the signed-in person, in their order. The options are a patient's. */
export function homeTabs({ isGoogleFitEnabled, isGamificationEnabled }: PatientOptions): readonly HomeTab[] {
  if (!sessionManager.isPatient) return ['summary', 'patients', 'tasks', 'notifications'];
  return [
    'summary',
    'health',
    'tasks',
    'notifications',
    ...(isGoogleFitEnabled ? (['activities'] as const) : []),
    ...(isGamificationEnabled ? (['rewards'] as const) : []),
  ];
}
