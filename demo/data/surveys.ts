import { addDays, endOfDay, startOfDay } from 'date-fns';
import { idOfOption, idOfQuestion, nextPosition, type Questionnaire, questionnaires } from './questionnaires';

/** A questionnaire that a patient has got. */
export interface Session {
  id: number;
  quiz: Questionnaire;
  username: string;
  state: 'NEW' | 'STARTED' | 'SUBMITTED';
  start: Date;
  end: Date;
  submitted: Date | null;
  /** By the question's id, as the application has sent them. */
  answers: Map<number, string>;
}

const quizWith = (id: number) => questionnaires.find((quiz) => quiz.id === id)!;

/** Chooses one option after the other, along the way that they open. */
function answered(quiz: Questionnaire, choices: readonly number[]) {
  const answers = new Map<number, string>();
  let position = 0;
  for (const choice of choices) {
    answers.set(idOfQuestion(quiz, position), String(idOfOption(quiz, position, choice)));
    position = nextPosition(quiz, position, choice);
  }
  return answers;
}

/** Anna's mood, every second week: from bad to good, with a setback. */
const moods = [
  [3, 2, 3, 3],
  [3, 2, 3, 2],
  [2, 2, 3, 2],
  [2, 2, 2, 2],
  [2, 1, 2, 1],
  [1, 1, 2, 1],
  [1, 2, 3, 3],
  [1, 1, 2, 1],
  [1, 0, 1, 1],
  [0, 0, 1, 1],
];

export function seededSurveys(today: Date): Session[] {
  const sessions: Session[] = [];
  const add = (
    quizId: number,
    username: string,
    from: number,
    to: number,
    choices: readonly number[] = [],
  ) => {
    const quiz = quizWith(quizId);
    const session: Session = {
      id: 6001 + sessions.length,
      quiz,
      username,
      state: choices.length > 0 ? 'STARTED' : 'NEW',
      start: startOfDay(addDays(today, from)),
      end: endOfDay(addDays(today, to)),
      submitted: null,
      answers: answered(quiz, choices),
    };
    sessions.push(session);
    return session;
  };
  const submitted = (session: Session, hour: number) => {
    session.state = 'SUBMITTED';
    session.submitted = new Date(startOfDay(session.start).getTime() + hour * 3_600_000 + 23 * 60_000);
  };

  moods.forEach((choices, round) => {
    const daysAgo = 14 * (moods.length - round);
    submitted(add(7, 'anna', -daysAgo, 7 - daysAgo, choices), 9 + (round % 4));
  });
  submitted(add(12, 'anna', -20, -20, [1, 0, 1]), 18);
  add(24, 'anna', -30, -25);
  add(7, 'anna', 0, 6);
  add(12, 'anna', 0, 0);
  add(18, 'anna', -2, 11, [1]);
  add(21, 'anna', -1, 20);
  submitted(add(15, 'henk', -33, -30, [2, 3, 1, 2]), 10);
  submitted(add(15, 'henk', -3, 4, [3, 3, 2, 2]), 21);
  add(12, 'henk', 0, 3);
  add(7, 'oscar', 0, 2);
  return sessions;
}
