import { isToday } from 'date-fns';
import { useLocalizations } from '@/core/domain/use_controller';
import * as Utils from '@/utils/utils';

/** "Last updated at 21:40. …", above a list that the phone has kept. Nothing above the server's own. */
export function ListAge({ listedAt }: { listedAt: Date | null }) {
  const texts = useLocalizations();
  if (!listedAt) return null;
  const key = isToday(listedAt) ? 'tasksTab.listedToday' : 'tasksTab.listedYesterday';
  return (
    <p className="text-center text-14">
      {texts.textWithVariables(key, { listTime: Utils.getSchedulingTimeString(listedAt) })}
    </p>
  );
}
