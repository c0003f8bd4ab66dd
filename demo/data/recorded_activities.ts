import { addDays, format } from 'date-fns';

/** A walk or another exercise that somebody's phone has recorded. */
export interface RecordedActivity {
  username: string;
  /** As fitness services call it: "WALKING". */
  type: string;
  /** Local time, as "yyyy-MM-ddTHH:mm:ss". */
  startDate: string;
  endDate: string;
}

export function seededRecordedActivities(today: Date): RecordedActivity[] {
  const on = (daysAgo: number, type: string, from: string, to: string): RecordedActivity => {
    const day = format(addDays(today, -daysAgo), 'yyyy-MM-dd');
    return { username: 'anna', type, startDate: `${day}T${from}:00`, endDate: `${day}T${to}:00` };
  };
  return [
    on(9, 'SWIMMING', '10:15', '10:50'),
    on(10, 'WALKING', '17:00', '17:42'),
    on(12, 'BIKING', '15:30', '16:35'),
    on(13, 'WALKING', '17:05', '17:35'),
  ];
}
