import type { CreatedReminder } from '@/models/reminder.model';
import { BaseRepository } from '@/network/base_repository';
import { dioClient } from '@/network/dio_client';

interface EditedReminder {
  id: string;
  title: string;
  description: string | null;
  /** As JSON text. */
  defaultExecutionDate: string;
}

const pathOf = (id: string) => `/rest/WsDataManager/Reminder/${encodeURIComponent(id)}`;

/** The user's personal reminders. Every operation answers whether the server has taken it over. */
export class RemindersRepository extends BaseRepository {
  createReminder({ title, description, defaultExecutionDate }: CreatedReminder) {
    return this.succeeds('createReminder', async () => {
      const body = {
        title,
        defaultExecutionDate: JSON.stringify(defaultExecutionDate.toJson()),
        ...(description !== null && { description }),
      };
      const response = await dioClient.post('/rest/WsDataManager/Reminder/New', { body });
      response.dataOrFail('Error creating reminder');
    });
  }

  editReminder({ id, ...body }: EditedReminder) {
    return this.succeeds('editReminder', async () => {
      const response = await dioClient.put(pathOf(id), { body });
      response.dataOrFail('Error editing reminder');
    });
  }

  /** Where no answer comes, or none came to an earlier attempt, `isGone` finds out whether it was only that. */
  deleteReminder(id: string, isGone = async () => false) {
    return this.succeeds('deleteReminder', async () => {
      const response = await dioClient.delete(pathOf(id));
      if ([-1, 404].includes(response.statusCode) && (await isGone())) return;
      response.dataOrFail('Error deleting reminder');
    });
  }
}

export const remindersRepository = new RemindersRepository();
