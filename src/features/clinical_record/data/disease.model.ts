import { flag, integer, nested, omittable, optional, record, text } from '@/models/record';

/** What a recorded disease is, by the catalogue. */
export class Classification extends record({
  code: optional(text),
  description: optional(text),
  /** Of the entry one level up. */
  parentCode: optional(text),
}) {}

/** A patient's disease. */
export class DiseaseModel extends record({
  id: optional(integer),
  classification: omittable(nested(() => Classification)),
  classificationCode: optional(text),
  chronic: optional(flag),
  /** When it was diagnosed. */
  startDate: optional(text),
  registerDate: optional(text),
}) {}

/** An entry of the catalogue of diseases: a chapter, a group or a disease. */
export class DiseaseSearchResult extends record({
  code: optional(text),
  /** That of a chapter names it before a colon: "Chapter II: Neoplasms". */
  description: optional(text),
  parentCode: optional(text),
}) {}
