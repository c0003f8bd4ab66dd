import type { TaskCategoryEnum } from '@/models/task_category';

/** What a carer decides, one after the other, when planning a task. */
export enum TaskStepEnum {
  chooseCategory = 'chooseCategory',
  choosePatient = 'choosePatient',
  chooseExecutant = 'chooseExecutant',
  chooseOption = 'chooseOption',
  chooseMeasurements = 'chooseMeasurements',
}

const { chooseCategory, choosePatient, chooseExecutant, chooseOption, chooseMeasurements } = TaskStepEnum;
const usual = [chooseCategory, choosePatient, chooseExecutant, chooseOption];

export const stepOfCreation: Readonly<Record<TaskCategoryEnum, readonly TaskStepEnum[]>> = {
  // Carried out by the carer who plans it.
  appointment: [chooseCategory, choosePatient, chooseOption],
  measurement: [chooseCategory, chooseMeasurements, choosePatient, chooseExecutant, chooseOption],
  medication: usual,
  custom: usual,
  unknown: usual,
};
