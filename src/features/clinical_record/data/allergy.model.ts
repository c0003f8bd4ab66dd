import { integer, listOf, nested, omittable, optional, record, text } from '@/models/record';
import { Category, Parameter, Reaction, Severity } from './coded_value.model';

/** As requests name it. */
export enum AllergyType {
  food = 'FOOD',
  medicine = 'MEDICINE',
  other = 'OTHER',
}

const parameter = omittable(nested(() => Parameter));

/** A patient's allergy. */
export class AllergyModel extends record({
  id: optional(integer),
  origin: parameter,
  status: parameter,
  type: parameter,
  reactionCategory: parameter,
  adverseReaction: parameter,
  reactionSeverity: parameter,
  allergenDesignation: optional(text),
  allergenCode: optional(text),
  registerDate: optional(text),
  lastReactionDate: optional(text),
  notes: optional(text),
}) {}

/** What can be said about a reaction. */
export class AllergyDataModel extends record({
  reactions: omittable(listOf(nested(() => Reaction))),
  categories: omittable(listOf(nested(() => Category))),
  severities: omittable(listOf(nested(() => Severity))),
}) {}
