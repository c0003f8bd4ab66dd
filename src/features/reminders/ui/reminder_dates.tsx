import { addDays } from 'date-fns';
import { DateError } from '@/features/tasks/ui/planning/date_error';
import { DateRow } from '@/features/tasks/ui/planning/date_row';

interface ReminderDatesProps {
  controller: {
    start: Date;
    end: Date | null;
    hasDateError: boolean;
    setStart(start: Date): void;
    setEnd(end: Date): void;
  };
}

/** When a reminder begins and ends. */
export function ReminderDates({ controller }: ReminderDatesProps) {
  const { start, end, hasDateError } = controller;
  return (
    <>
      <DateRow
        label="from"
        kind="dayAndTime"
        date={start}
        hasError={hasDateError}
        onSelected={(date) => controller.setStart(date)}
      />
      <DateRow
        label="until"
        kind="dayAndTime"
        date={end ?? addDays(start, 1)}
        isUnset={end === null}
        hasError={hasDateError}
        onSelected={(date) => controller.setEnd(date)}
      />
      {hasDateError && <DateError />}
    </>
  );
}
