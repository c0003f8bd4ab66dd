import type { TaskCategoryEnum } from '@/models/task_category';
import type { ImageAsset } from '@/resources/image_assets';

export const categoryIcons: Readonly<Record<TaskCategoryEnum, ImageAsset>> = {
  appointment: 'assets/images/appointment.svg',
  measurement: 'assets/images/measures2.svg',
  medication: 'assets/images/medication.svg',
  custom: 'assets/images/tasks.svg',
  unknown: 'assets/images/tasks.svg',
};
