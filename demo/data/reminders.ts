/*
 * Builds anna's reminders relative to the given day, so that one falls on that day and one two
 * days later. The inner reminder() turns the day offset into a date text and nests it with the
 * alert in the shape of ReminderDates.
 */
import { addDays, format, startOfDay } from 'date-fns';

/** When a reminder begins and ends and when it alerts, as its owner sent it. */
export interface ReminderDates {
  notificationAlert?: unknown[] | undefined;
  schedule: {
    dateExecution: {
      startDate: string;
      startTime: string;
      endDate?: string | undefined;
      endTime?: string | undefined;
      allDay: boolean | null;
    };
  };
}

export interface Reminder {
  id: number;
  username: string;
  title: string;
  description: string;
  dates: ReminderDates;
}

export function seededReminders(today: Date): Reminder[] {
  // One object shared by all the seeded reminders: changing it through one of them changes the
  // others too.
  const alert = {
    idEntity: '1',
    isExecuted: false,
    isNotification: true,
    name: 'name',
    value: 15,
    requiresResolve: null,
  };
  const reminder = (id: number, title: string, daysFromToday: number, startTime: string, endTime: string) => {
    const date = format(addDays(startOfDay(today), daysFromToday), 'yyyy-MM-dd');
    // Start and end use the same date, so a seeded reminder cannot run past midnight and its
    // endTime has to be later than its startTime.
    const dateExecution = { startDate: date, startTime, endDate: date, endTime, allDay: null };
    return {
      id,
      username: 'anna',
      title,
      description: '',
      dates: { notificationAlert: [alert], schedule: { dateExecution } },
    };
  };
  return [
    reminder(501, 'Call the pharmacy', 0, '17:00:00', '17:15:00'),
    reminder(502, "Linda's birthday", 2, '09:00:00', '10:00:00'),
  ];
}
