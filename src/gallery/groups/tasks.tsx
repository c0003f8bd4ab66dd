import { addMinutes } from 'date-fns';
import { rootNavigator } from '@/core/navigation/navigator';
import { ReminderCard } from '@/features/reminders/ui/reminder_card';
import { RejectTaskDialog } from '@/features/tasks/ui/reject_task.dialog';
import { TaskCardWidget } from '@/features/tasks/ui/task_card.widget';
import { TaskPieChart } from '@/features/tasks/ui/task_pie_chart';
import { TaskTime } from '@/features/tasks/ui/task_time';
import { ReminderModel } from '@/models/reminder.model';
import { TaskModel } from '@/models/task.model';
import { dataContentText, taskExecutionJson } from '@/models/testing/task_json';
import type { Group } from '../group';

const inMinutes = (minutes: number) => addMinutes(new Date(), minutes).toISOString();

/** Due from now on for an hour, unless something else is said. */
const task = (category: string, title: string, execution: object = {}, more: object = {}) =>
  TaskModel.fromJson({
    taskExecution: taskExecutionJson(
      {},
      { category, title, begin: inMinutes(-5), end: inMinutes(55), ...execution },
    ),
    taskCreatorBasicInfo: {},
    executor: 'SELF',
    ...more,
  });

const executed = (succeded: boolean) => ({
  executed: true,
  executionsData: [{ succeded, comments: 'It made me dizzy' }],
});

const reminder = ReminderModel.fromJson({
  taskCreatorBasicInfo: {},
  appEntityID: '1',
  taskInformation: {
    ...{ id: '1', groupKey: '', category: '', registerAppUserID: '1' },
    ...{ title: 'Call the pharmacy', description: 'Ask for the larger bandages' },
    ...{ begin: inMinutes(120), end: inMinutes(135), dataContent: dataContentText({}) },
  },
  executed: false,
  succeded: false,
});

const dose = task('2', 'Ramipril', { description: 'With a glass of water' });
const later = { begin: inMinutes(60 * 20), end: inMinutes(60 * 21) };
const over = { begin: inMinutes(-60 * 14), end: inMinutes(-60 * 13) };

export default {
  specimens: {
    'To be done now': <TaskCardWidget task={dose} />,
    'Its time is over': <TaskCardWidget task={task('3', 'A walk', over)} />,
    'Not yet due': <TaskCardWidget task={task('1', 'Weight, before breakfast and without shoes', later)} />,
    'By somebody else': <TaskCardWidget task={task('4', 'Video call', {}, { executor: 'OTHER' })} />,
    Done: <TaskCardWidget task={task('2', 'Ramipril', {}, executed(true))} />,
    'Not done': <TaskCardWidget task={task('2', 'Ramipril', {}, executed(false))} />,
    Reminder: <ReminderCard reminder={reminder} day={new Date()} />,
    Times: (
      <div className="flex gap-16">
        <TaskTime begin={inMinutes(5)} end={inMinutes(20)} executed={false} />
        <TaskTime begin={inMinutes(90)} executed={false} />
      </div>
    ),
    'How far the day is': (
      <div className="flex gap-16">
        <TaskPieChart total={3} done={0} rejected={0} />
        <TaskPieChart total={5} done={2} rejected={1} />
        <TaskPieChart total={2} done={2} rejected={0} />
      </div>
    ),
  },
  dialogs: {
    'Why not': () =>
      rootNavigator.showDialog(() => <RejectTaskDialog task={dose} expired={false} updateFromSummary />),
  },
} satisfies Group;
