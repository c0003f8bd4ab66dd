const members = {
  appointment: 'appointment',
  measurement: 'measurement',
  medication: 'medication',
  custom: 'custom',
  unknown: 'unknown',
} as const;

/** What a task asks for. */
export type TaskCategoryEnum = keyof typeof members;

/** The server's codes are texts: "01" is none of them. */
const codes = new Map<string, TaskCategoryEnum>([
  ['1', members.measurement],
  ['2', members.medication],
  ['3', members.custom],
  ['4', members.appointment],
  ['5', members.appointment],
]);

export const TaskCategoryEnum = {
  ...members,
  fromString: (code: string): TaskCategoryEnum => codes.get(code) ?? members.unknown,
};
