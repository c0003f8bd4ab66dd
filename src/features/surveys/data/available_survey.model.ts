import { integer, optional, record, text } from '@/models/record';

/** A questionnaire that a carer can assign. */
export class AvailableSurveyModel extends record({
  id: optional(integer),
  title: optional(text),
  category: optional(text),
  creationDate: optional(text),
  creatorName: optional(text),
  numberOfQuestions: optional(integer),
  /** In minutes. */
  estimatedDuration: optional(integer),
}) {}
