import type { TaskExecutionModel } from '@/models/task_execution.model';
import type { ImageAsset } from '@/resources/image_assets';
import { ActionTaskExecutionType } from './action_task_execution_type';

interface Look {
  /** The card's fill, as a class. */
  color: string;
  acceptIcon: ImageAsset;
  accept: 'measure' | 'done' | 'call';
  reject: 'reject' | 'cancel';
}

const custom: Look = {
  color: 'bg-readable-custom-green',
  acceptIcon: 'assets/images/check.svg',
  accept: 'done',
  reject: 'reject',
};
const appointment: Look = { ...custom, color: 'bg-readable-appointment-blue' };

/** By the server's code of the category: only one of the two kinds of appointment is a call. */
const looks = new Map<string, Look>([
  [
    '1',
    {
      ...custom,
      color: 'bg-readable-measurement-pink',
      acceptIcon: 'assets/images/health.svg',
      accept: 'measure',
    },
  ],
  ['2', { ...custom, color: 'bg-readable-medication-purple' }],
  ['4', { ...appointment, acceptIcon: 'assets/images/call.svg', accept: 'call', reject: 'cancel' }],
  ['5', appointment],
]);

const lookOf = ({ category }: TaskExecutionModel) => looks.get(category) ?? custom;

/** How a task and its actions look on cards and screens. */
export const TaskExecutionModelExtension = {
  /** Carrying it out means to call the patient. */
  isCall: (execution: TaskExecutionModel) => lookOf(execution).accept === 'call',

  getColor: (execution: TaskExecutionModel) => lookOf(execution).color,

  getButtonIcon(execution: TaskExecutionModel, action: ActionTaskExecutionType): ImageAsset {
    if (action === ActionTaskExecutionType.accept) return lookOf(execution).acceptIcon;
    return action === ActionTaskExecutionType.doneExternally
      ? 'assets/images/check.svg'
      : 'assets/images/close.svg';
  },

  /** Names the text "summaryTab.…" on the button. */
  getButtonTextKey(execution: TaskExecutionModel, action: ActionTaskExecutionType) {
    const { accept, reject } = lookOf(execution);
    return { accept, doneExternally: 'externally', reject, expired: 'justify' }[action] as
      | Look['accept']
      | Look['reject']
      | 'externally'
      | 'justify';
  },
};
