import { integer, listOf, nested, omittable, optional, record, text } from '@/models/record';

/** What earns a badge or one of its levels. The service writes flags, counts and dates as texts. */
const completions = { completionsMade: optional(text), completionsNeeded: optional(text) };

/** A badge for the tasks of one period. */
export class BadgeData extends record({
  id: optional(integer),
  badgeName: optional(text),
  badgeDescription: optional(text),
  isOwned: optional(text),
  /** Is there while the period runs, whatever it says. */
  isInProgress: optional(text),
  dateStart: optional(text),
  dateEnd: optional(text),
  ...completions,
  imageName: optional(text),
}) {}

/** The periods, by the service's keys. */
export enum TemporalityTaskBadgeEnum {
  weekly = 'weekly',
  monthly = 'monthly',
  trimonthly = 'trimonthly',
  semiannual = 'semiannual',
  yearly = 'yearly',
}

const badges = omittable(listOf(nested(() => BadgeData)));

/** The badges of one kind of task, by their period. */
export class Hidden extends record({
  weekly: badges,
  monthly: badges,
  trimonthly: badges,
  semiannual: badges,
  yearly: badges,
}) {}

/** The badge that stands for a kind of task. */
export class Baseline extends record({
  id: optional(integer),
  badgeName: optional(text),
  badgeDescription: optional(text),
  coinValue: optional(text),
  isOwned: optional(text),
  dateEarned: optional(text),
  imageName: optional(text),
}) {}

export class TaskBadgeItem extends record({
  baseline: omittable(nested(() => Baseline)),
  hidden: omittable(nested(() => Hidden)),
}) {}

/** Only says that there are some. */
export class Others extends record({}) {}

const category = omittable(nested(() => TaskBadgeItem));

export class TaskBadges extends record({
  measurements: category,
  medication: category,
  teleconsultation: category,
  rehability: category,
  mpe: category,
  others: omittable(nested(() => Others)),
}) {}

export class Levels extends record({
  id: optional(integer),
  level: optional(integer),
  badgeDescription: optional(text),
  coinValue: optional(text),
  isOwned: optional(text),
  dateEarned: optional(text),
  imageName: optional(text),
  ...completions,
}) {}

/** A badge that grows level by level. Its own completions are those that earn it at first. */
export class ProgressiveBadge extends record({
  id: optional(integer),
  badgeName: optional(text),
  badgeDescription: optional(text),
  coinValue: optional(text),
  imageName: optional(text),
  isOwned: optional(text),
  dateEarned: optional(text),
  levels: omittable(listOf(nested(() => Levels))),
  ...completions,
}) {}

/** All badges that a person has or can earn. */
export class BadgeResponseModel extends record({
  progressiveBadges: omittable(listOf(nested(() => ProgressiveBadge))),
  taskBadges: omittable(nested(() => TaskBadges)),
}) {}
