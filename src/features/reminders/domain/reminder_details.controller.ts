import { BaseController } from '@/core/domain/base_controller';
import type { ReminderModel } from '@/models/reminder.model';
import { remindersRepository } from '../data/reminders.repository';

export class ReminderDetailsController extends BaseController {
  constructor(readonly reminder: ReminderModel) {
    super();
  }

  /** Answers whether it is gone. */
  deleteReminder = () => remindersRepository.deleteReminder(this.reminder.taskInformation.id);
}
