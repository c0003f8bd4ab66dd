/** Whose tasks are shown, by who carries them out. */
export enum TaskFilter {
  patient = 'patient',
  self = 'self',
  other = 'other',
  none = 'none',
}
