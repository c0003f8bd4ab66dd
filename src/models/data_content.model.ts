import { flag, integer, listOf, nested, optional, record, text } from './record';
import { DefaultExecutionDateModel } from './schedule.model';

/** A parameter of a task, such as the dosage of a medicine. */
export class DefaultValues extends record({
  idTaskParameter: optional(integer),
  isComposed: optional(flag),
  parameterName: optional(text),
  composedValues: optional(text),
  defaultValue: optional(text),
  isEditable: optional(flag),
}) {}

/** What defines a task or reminder. It travels as JSON text inside the record that it belongs to. */
export class DataContentModel extends record({
  idTaskCategory: optional(integer),
  /** The kind of measurement that a measurement task asks for. */
  dataTypeGroupCode: optional(text),
  idTaskDefinition: optional(integer),
  defaultExecutionDate: optional(nested(() => DefaultExecutionDateModel)),
  executant: optional(text),
  defaultValues: optional(listOf(nested(() => DefaultValues))),
}) {}
