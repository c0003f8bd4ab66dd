import { startOfDay } from 'date-fns';
import { getIt } from '@/core/injection/get_it';
import { type AskingOptions, KeptResponse, keptTasks } from '@/core/offline/kept_answers';
import { OfflineRepository } from '@/core/offline/offline.repository';
import { offlineManager } from '@/core/offline/offline_manager';
import type { ReminderModel } from '@/models/reminder.model';
import type { TaskModel } from '@/models/task.model';
import { BaseRepository } from '@/network/base_repository';
import { dioClient } from '@/network/dio_client';
import { aroundDay, dueEntriesIn, entriesOf } from '@/network/due_entries';
import type { NetworkResponseModel } from '@/network/network_response.model';
import * as Utils from '@/utils/utils';

/** One day, or a period from its first to its last day. */
type Span = { dateTime: Date } | { startDate: Date; endDate: Date };

export interface RemindersAndTasks {
  tasks: readonly TaskModel[];
  reminders: readonly ReminderModel[];
  /** Something is missing, since it can't be read. */
  isIncomplete?: boolean;
  /** For what the phone has kept from an earlier start: when the server was asked for it, in epoch milliseconds. */
  listedAt?: number;
}

const isWeekAroundToday = (span: Span) =>
  'startDate' in span && startOfDay(span.startDate) <= new Date() && startOfDay(new Date()) <= span.endDate;

/** The server marks a cancelled task by the comment of its first outcome. */
const cancelled = '##CANCELED##';

export class CommonRepository extends BaseRepository {
  /** What is due for the person with this user name. */
  getRemindersAndTasksByDate(username: string, span: Span): Promise<RemindersAndTasks | null> {
    const work = async () => {
      const days =
        'dateTime' in span
          ? aroundDay(span.dateTime)
          : { startDate: Utils.formatDate(span.startDate), endDate: Utils.formatDate(span.endDate) };
      const queryParameters = { ...days, username };
      await offlineManager.settle();
      const request = (options: AskingOptions) =>
        dioClient.get('/rest/WsDataManager/Tasks', { queryParameters, ...options });
      const response = await (isWeekAroundToday(span) ? keptTasks.ask(username, request) : request({}));
      const found = dueEntriesIn(response.dataOrFail('Error getting reminders and tasks by date'));
      const due = 'dateTime' in span ? { ...found, ...entriesOf(span.dateTime, found) } : found;
      const listed = due.tasks.filter(({ executionsData }) => executionsData[0]?.comments !== cancelled);
      const plan = { ...due, tasks: await this.withWaitingOutcomes(listed, response) };
      if (!(response instanceof KeptResponse)) return plan;
      // While the queue was read, another window may have sent what stood in it.
      if (!(await keptTasks.isCurrent(response))) throw new Error('The kept list is out of date');
      return { ...plan, listedAt: response.askedAt };
    };
    return this.attempt('getRemindersAndTasksByDate', work, null);
  }

  private async withWaitingOutcomes(tasks: readonly TaskModel[], response: NetworkResponseModel) {
    try {
      return await getIt(OfflineRepository).getCachedTasks(tasks, response);
    } catch (error) {
      // A list out of memory without them would ask for doses that were taken. The server's own is still of use.
      if (response.keptSince !== undefined) throw error;
      Utils.logFailure(error);
      return tasks;
    }
  }
}

export const commonRepository = new CommonRepository();
