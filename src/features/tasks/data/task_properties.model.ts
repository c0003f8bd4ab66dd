import { flag, integer, listOf, nested, omittable, optional, record, text } from '@/models/record';

/** The kind of task, by the server's number and name. */
export class TaskCategoryModel extends record({
  idTaskCategory: optional(integer),
  categoryName: optional(text),
}) {}

/** Something that a carer can ask of a patient. */
export class TaskDefinitionModel extends record({
  idTaskDefinition: optional(integer),
  taskName: optional(text),
  dateCreation: optional(text),
  isDataTypeGroup: optional(flag),
  idTaskType: optional(integer),
  idTaskCategory: optional(integer),
  taskParametersList: listOf(text),
  defaultParameters: optional(text),
  isHealthTask: optional(flag),
  /** What is measured, for a measurement. */
  dataTypeGroupCode: omittable(text),
}) {}

/** A category with everything that can be asked for in it. */
export class TaskPropertiesModel extends record({
  taskCategory: omittable(nested(() => TaskCategoryModel)),
  taskDefinitionList: omittable(listOf(nested(() => TaskDefinitionModel))),
}) {}
