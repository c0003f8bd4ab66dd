import { getIfMade, getIt } from '@/core/injection/get_it';
import { PatientController } from '@/features/patients/domain/patient.controller';
import type { TaskModel } from '@/models/task.model';
import { MeasurementConstants } from '@/resources/measurement_constants';
import * as Utils from '@/utils/utils';
import { patientOf } from './occurrence';
import { TaskController } from './task.controller';

interface Origin {
  /** The task stands in a summary, which shows only today. */
  updateFromSummary: boolean;
}

export async function completeTask(task: TaskModel, origin: Origin) {
  await getIt(TaskController).setTaskDone(task, true, origin);
  await reloadPatients();
}

/** For the reason that the person has typed. */
export async function rejectTask(task: TaskModel, options: Origin & { expired: boolean }) {
  await getIt(TaskController).setTaskDone(task, false, options);
  await reloadPatients();
}

/** The measurement screen offers what the task asks for. The task is done when the server has such a value. */
export async function prepareMeasurement(task: TaskModel, origin: Origin) {
  // Only those who measure need the devices' drivers.
  const { AddMeasurementController } = await import(
    '@/features/measurements/domain/add_measurement.controller'
  );
  const controller = getIt(AddMeasurementController);
  const groupCode = task.taskExecution.dataContent.dataTypeGroupCode ?? '';
  controller.taskMeasurementCallback = () => void completeTask(task, origin).catch(Utils.logFailure);
  controller.taskDataTypeCode = MeasurementConstants.dataTypeGroupMap[groupCode]?.[0] ?? '';
  controller.taskPatientId = String(patientOf(task) ?? '');
  controller.setInitialManualMeasurementIndex();
}

/** A carer's list counts what each patient still has to do. */
const reloadPatients = async () => getIfMade(PatientController)?.getData();
