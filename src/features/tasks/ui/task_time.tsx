import { AppImage } from '@/core/ui/app_image';
import * as Utils from '@/utils/utils';
import { isCloseToTaskTime } from '../domain/due_time';

interface TaskTimeProps {
  /** ISO 8601, like the end. */
  begin: string;
  end?: string;
  /** It stands on a coloured card. */
  isDark?: boolean;
  executed: boolean;
}

/** When a task or reminder is due; red when it is time. */
export function TaskTime({ begin, end, isDark = false, executed }: TaskTimeProps) {
  const isClose = isCloseToTaskTime(begin, executed);
  const look = isClose
    ? 'bg-alert text-white ring-2 ring-white'
    : isDark
      ? 'bg-white/15 text-white'
      : 'bg-alt-black/10 text-alt-black';
  const times = [begin, ...(end ? [end] : [])].map(Utils.dateStringToTimeString);
  return (
    <span
      className={`flex shrink-0 items-center gap-4 rounded-24 py-2 pr-10 pl-4 font-semibold text-15 ${look}`}
    >
      <AppImage asset="assets/images/time.svg" className="size-24" />
      {times.join(' - ')}
    </span>
  );
}
