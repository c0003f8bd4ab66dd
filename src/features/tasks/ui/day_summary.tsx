import { useLocalizations } from '@/core/domain/use_controller';
import { AppImage } from '@/core/ui/app_image';
import type { TaskController } from '../domain/task.controller';
import { TaskPieChart } from './task_pie_chart';

/** How much of today is still to do. */
export function DaySummary({ controller }: { controller: TaskController }) {
  const texts = useLocalizations();
  const { numberOfDayTasksToDo: toDo, numberOfDayTasksDone: done, numberOfDayTasksRejected } = controller;
  const label = texts.text('tasksTab.toDoToday');
  return (
    <section className="flex flex-col items-center gap-12">
      <div className="relative grid size-80 place-items-center rounded-80 shadow-md">
        <TaskPieChart total={controller.dayTasks.length} done={done} rejected={numberOfDayTasksRejected} />
        <span className="absolute font-semibold text-36 text-readable-blue">{toDo > 0 && toDo}</span>
      </div>
      <p className="text-16 text-readable-blue">
        {toDo > 0 ? label : `${texts.text('tasksTab.noMoreTasks')} ${label}`}
      </p>
      {/* As high without a number: the list below doesn't jump at the first "Done". */}
      <div className="flex min-h-24 gap-16 text-16">
        <Indicator count={done} name="done" />
        <Indicator count={numberOfDayTasksRejected} name="rejected" />
      </div>
    </section>
  );
}

const looks = {
  done: { text: 'text-readable-green', disc: 'bg-good-green/15', icon: 'assets/images/check.svg' },
  rejected: { text: 'text-dark-blue', disc: 'bg-dark-blue/15', icon: 'assets/images/close.svg' },
} as const;

/** "2 done" */
function Indicator({ count, name }: { count: number; name: keyof typeof looks }) {
  const texts = useLocalizations();
  const { text, disc, icon } = looks[name];
  if (count === 0) return null;
  return (
    <span className={`flex items-center gap-8 ${text}`}>
      <span className={`grid size-20 place-items-center rounded-20 ${disc}`}>
        <AppImage asset={icon} className="size-14" />
      </span>
      {count} {texts.text(`tasksTab.${count < 2 ? name : (`${name}Plural` as const)}`)}
    </span>
  );
}
