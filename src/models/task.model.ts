import { DefaultValues } from './data_content.model';
import {
  anything,
  flag,
  integer,
  listOf,
  named,
  nested,
  omittable,
  optional,
  record,
  text,
  withDefault,
} from './record';
import { DefaultExecutionDateModel } from './schedule.model';
import { TaskExecutionModel } from './task_execution.model';

/** The parameters of a medication task, each with its id. */
export enum MedicationParameter {
  unknown,
  dosage,
  medicamentName,
  medicamentForm,
  indications,
}

/** Who has created a task or reminder. */
export class TaskCreatorModel extends record({
  name: optional(text),
  idEntity: optional(integer),
  imageUrl: optional(text),
  username: optional(text),
}) {}

/** Nobody knows who where the server doesn't say it. */
export const creator = withDefault(
  nested(() => TaskCreatorModel),
  TaskCreatorModel.fromJson({}),
);

/** One time that a task was carried out, or closed without. */
export class ExecutionsDataModel extends record({
  succeed: named('succeded', withDefault(flag, false)),
  executerAppID: optional(text),
  executionTime: optional(text),
  comments: text,
}) {}

/** A task of the care plan, as the server lists it: one occurrence, whom it concerns and what became of it. */
export class TaskModel extends record({
  appEntityID: optional(anything),
  taskExecution: nested(() => TaskExecutionModel),
  taskCreatorBasicInfo: creator,
  /** Entity ids; the patient's comes first. */
  affectedEntitiesID: withDefault(listOf(text), []),
  /** Who is to carry out the task comes first. */
  associatedEntitiesID: withDefault(listOf(anything), []),
  /** Carried out or closed; `succeded` tells which. */
  executed: withDefault(flag, false),
  succeded: withDefault(flag, false),
  /** A member of the task filter, in upper case. */
  executor: optional(text),
  executionsData: withDefault(listOf(nested(() => ExecutionsDataModel)), []),
}) {
  /** For example "Paracetamol - tablet, 500 mg". */
  getMedicationDescription() {
    const medicine = [
      this._getMedicationParameter(MedicationParameter.medicamentName),
      this._getMedicationParameter(MedicationParameter.medicamentForm),
    ];
    const dosage = this._getMedicationParameter(MedicationParameter.dosage);
    return [medicine.filter(Boolean).join(' - '), dosage].filter(Boolean).join(', ');
  }

  getMedicationIndications() {
    return this._getMedicationParameter(MedicationParameter.indications);
  }

  private _getMedicationParameter(parameter: MedicationParameter) {
    const parameters = this.taskExecution.dataContent.defaultValues ?? [];
    return parameters.find(({ idTaskParameter }) => idTaskParameter === parameter)?.defaultValue ?? '';
  }
}

/** A task that a carer creates or edits. */
export class ScheduledTask extends record({
  idTaskDefinition: text,
  defaultExecutionDate: nested(() => DefaultExecutionDateModel),
  defaultValues: omittable(listOf(nested(() => DefaultValues))),
  /** An entity id. */
  executant: optional(text),
}) {}
