import { getIt } from '@/core/injection/get_it';
import { OfflineRepository } from '@/core/offline/offline.repository';
import { offlineManager } from '@/core/offline/offline_manager';
import { type ReminderModel, remindersIn } from '@/models/reminder.model';
import { type TaskModel, tasksIn } from '@/models/task.model';
import { BaseRepository } from '@/network/base_repository';
import { dioClient } from '@/network/dio_client';
import * as Utils from '@/utils/utils';

/** One day, or a period from its first to its last day. */
type Span = { dateTime: Date } | { startDate: Date; endDate: Date };

export interface RemindersAndTasks {
  tasks: readonly TaskModel[];
  reminders: readonly ReminderModel[];
}

/** The server marks a cancelled task by the comment of its first outcome. */
const cancelled = '##CANCELED##';

export class CommonRepository extends BaseRepository {
  /** What is due for the person with this user name. */
  getRemindersAndTasksByDate(username: string, span: Span): Promise<RemindersAndTasks | null> {
    const work = async () => {
      const days =
        'dateTime' in span
          ? { date: Utils.formatDate(span.dateTime) }
          : { startDate: Utils.formatDate(span.startDate), endDate: Utils.formatDate(span.endDate) };
      const queryParameters = { ...days, username };
      await offlineManager.settle();
      const response = await dioClient.get('/rest/WsDataManager/Tasks', { queryParameters });
      const list = response.dataOrFail('Error getting reminders and tasks by date');
      const tasks = tasksIn(list).filter(({ executionsData }) => executionsData[0]?.comments !== cancelled);
      return {
        tasks: await this.withWaitingOutcomes(tasks, response.keptSince),
        reminders: remindersIn(list),
      };
    };
    return this.attempt('getRemindersAndTasksByDate', work, null);
  }

  private async withWaitingOutcomes(tasks: TaskModel[], keptSince: number | undefined) {
    try {
      return await getIt(OfflineRepository).getCachedTasks(tasks, keptSince);
    } catch (error) {
      // A list out of memory without them would ask for doses that were taken. The server's own is still of use.
      if (keptSince !== undefined) throw error;
      Utils.logFailure(error);
      return tasks;
    }
  }
}

export const commonRepository = new CommonRepository();
