import { StringExtension, StringNullableExtension } from '@/core/extensions/string_extension';
import type { SurveyModel } from '../data/survey.model';

/** A session whose score belongs to a moment: what the graph can show. */
export interface ScoredSession extends SurveyModel {
  readonly dateSubmitted: string;
  readonly score: number;
}

/** A point of the graph: the session's place on its page, and its score. */
export interface GraphSpot {
  x: number;
  y: number;
}

const pageLength = 7;

const isSubmittedWithScore = (survey: SurveyModel): survey is ScoredSession =>
  survey.isScored &&
  survey.state === 'SUBMITTED' &&
  StringNullableExtension.toDateOrNull(survey.dateSubmitted) !== null;

const submittedAt = ({ dateSubmitted }: ScoredSession) =>
  StringExtension.toLocalDate(dateSubmitted).getTime();

/** By questionnaire, the oldest first. */
export function scoredSessions(surveys: readonly SurveyModel[]): Map<number, readonly ScoredSession[]> {
  const submitted = surveys.filter(isSubmittedWithScore).sort((a, b) => submittedAt(a) - submittedAt(b));
  const byQuiz = new Map<number, ScoredSession[]>();
  for (const survey of submitted) {
    if (survey.idQuiz === null) continue;
    byQuiz.set(survey.idQuiz, [...(byQuiz.get(survey.idQuiz) ?? []), survey]);
  }
  return byQuiz;
}

/** The last page is full, so that the newest scores are seen together; what is left over opens the first one. */
export function scorePages(sessions: readonly ScoredSession[]): (readonly ScoredSession[])[] {
  const leftOver = sessions.length % pageLength;
  const pages = leftOver > 0 ? [sessions.slice(0, leftOver)] : [];
  for (let start = leftOver; start < sessions.length; start += pageLength) {
    pages.push(sessions.slice(start, start + pageLength));
  }
  return pages;
}

export interface ScoreAxis {
  min: number;
  max: number;
  interval: number;
}

/** From a little below the lowest score to a little above the highest, in about three steps. */
export function scoreAxis(sessions: readonly ScoredSession[]): ScoreAxis {
  const scores = sessions.map(({ score }) => score);
  const [lowest, highest] = [Math.min(...scores), Math.max(...scores)];
  const min = Math.floor(lowest * (lowest < 0 ? 1.05 : 0.95));
  const upper = Math.ceil(highest * (highest < 0 ? 0.95 : 1.05));
  const max = upper > min ? upper : min + 1;
  return { min, max, interval: Math.max(1, Math.floor((max - min) / 3)) };
}
