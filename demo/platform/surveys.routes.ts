/*
 * Serves questionnaires from two sides: patients list, open, answer and end their sessions, while
 * others see what is available, assign it and take it back. Both sides work on data.surveys, where
 * a session ties a questionnaire to a user name and a span of time. Its answers are kept as text
 * under the question id, an option id for a choice and JSON for filled blanks. openSession stands
 * before the patient's changes, and survey builds the reply from a questionnaire with or without a
 * session.
 */
import { endOfDay, parseISO } from 'date-fns';
import type { Account } from '../data/account';
import type { PlatformData } from '../data/platform_data';
import {
  idOfOption,
  idOfQuestion,
  nextPosition,
  type Questionnaire,
  questionnaires,
  questionsOf,
} from '../data/questionnaires';
import type { Session } from '../data/surveys';
import { assignedBy, patientsOf, personInView } from './access';
import { patientSummary } from './people';
import { Refusal } from './refusal';
import { signedIn } from './route';
import { day, digits, flag, ids, inBrackets, json, list, oneOf, optional, text } from './shapes';

const pageSize = 10;

type Answers = ReadonlyMap<number, string>;
const none: Answers = new Map();

function questionType(quiz: Questionnaire, position: number) {
  // A question has either a sentence with blanks or a list of options. The next question is worked
  // out for each option, since a choice may lead to a different one.
  const { options, sentence } = questionsOf(quiz)[position]!;
  if (sentence !== undefined) return { completePhrase: { sentence } };
  return {
    multipleChoice: {
      options: options!.map((label, index) => ({
        id: idOfOption(quiz, position, index),
        text: label,
        nextQuestion: nextPosition(quiz, position, index),
      })),
    },
  };
}

/** The later a chosen option stands in its list, the more it counts. */
function points(quiz: Questionnaire, positions: number[], answers: Answers) {
  // Subtracting the id of option 0 leaves the index of the chosen option, so the first adds 0 and
  // the third adds 2. This relies on option ids that rise by one within a question. A question
  // without an answer adds nothing.
  return positions.reduce((sum, position) => {
    const answer = answers.get(idOfQuestion(quiz, position));
    return answer === undefined ? sum : sum + Number(answer) - idOfOption(quiz, position, 0);
  }, 0);
}

/** A questionnaire as one patient has it, or by itself. */
function survey(quiz: Questionnaire, session?: Session) {
  const answers = session?.answers ?? none;
  // Before submission, and for the type QUESTIONNAIRE, the total is null and the score of a group
  // is undefined, which JSON leaves out.
  const isScored = quiz.type !== 'QUESTIONNAIRE' && session?.state === 'SUBMITTED';
  const questions = questionsOf(quiz).map((question, position) => ({
    id: idOfQuestion(quiz, position),
    text: question.text,
    answer: answers.get(idOfQuestion(quiz, position)),
    questionType: questionType(quiz, position),
  }));
  // Counts the questions in the earlier parts, to turn a place within a part into a position in
  // the whole questionnaire. With parts of 3 and 2 questions, the second part gets positions 3 and
  // 4. The order must be the same as in questionsOf.
  let asked = 0;
  const groups = quiz.parts.map((part, index) => {
    const positions = part.questions.map((_, position) => asked + position);
    asked += positions.length;
    return {
      id: quiz.id * 10 + index,
      title: part.title,
      score: isScored ? points(quiz, positions, answers) : undefined,
      questions: positions.map((position) => questions[position]),
    };
  });
  return {
    idSession: session?.id ?? null,
    idQuiz: quiz.id,
    type: quiz.type,
    state: session?.state ?? null,
    title: quiz.title,
    dateStart: session?.start.toISOString() ?? null,
    dateEnd: session?.end.toISOString() ?? null,
    groups,
    orderedQuestions: questions,
    numberOfQuestions: questions.length,
    dateSubmitted: session?.submitted?.toISOString() ?? null,
    score: isScored ? points(quiz, [...questions.keys()], answers) : null,
  };
}

/** A session can be answered by its patient, while it is open. */
function openSession(data: PlatformData, { username }: Account, id: number) {
  const session = data.surveys.find((each) => each.id === id);
  // A session of somebody else is refused in the same way as one that does not exist.
  if (session?.username !== username) throw new Refusal(404, `${username} has no such survey`);
  if (!isOpen(session)) throw new Refusal(409, 'this survey can no longer be answered');
  return session;
}

/**
 * Both limits are included. A session that starts tomorrow is not open yet, and a submitted one is
 * closed even before its end.
 */
function isOpen({ state, start, end }: Session) {
  const now = new Date();
  return state !== 'SUBMITTED' && start <= now && now <= end;
}

/**
 * An underscore marks a blank: "I _ and _" splits into 3 pieces and so has 2 blanks.
 */
const blanksIn = (sentence: string) => sentence.split('_').length - 1;

function checkAnswer(quiz: Questionnaire, position: number, choice?: number, phrases?: string[]) {
  const { options, sentence = '' } = questionsOf(quiz)[position]!;
  // A choice must be the id of one of the options and come without phrases. Phrases must be as
  // many as the blanks, with at least one filled in: for 2 blanks, "a" and "" fit, but "a" alone
  // or two empty texts do not.
  const isFitting = options
    ? phrases === undefined && options.some((_, index) => idOfOption(quiz, position, index) === choice)
    : choice === undefined && phrases?.length === blanksIn(sentence) && phrases.some((each) => each !== '');
  if (!isFitting) throw new Refusal(400, 'this is no answer to the question');
}

/** Follows the answers from the first question to one that ends the survey. */
function checkComplete({ quiz, answers }: Session) {
  // Only questions on the path that the answers take must be answered; those jumped over are not
  // asked for. A next position of 0 means the end, so no answer can lead back to the first
  // question. The limit on steps keeps jumps in a circle from running on for ever.
  for (let position = 0, steps = 0; steps <= questionsOf(quiz).length; steps++) {
    const answer = answers.get(idOfQuestion(quiz, position));
    if (answer === undefined) throw new Refusal(409, `question ${position + 1} has no answer`);
    // Gives the index of the chosen option, as in points. A phrase has no options and goes on as
    // option 0 would.
    const option = questionsOf(quiz)[position]!.options ? Number(answer) - idOfOption(quiz, position, 0) : 0;
    position = nextPosition(quiz, position, option);
    if (position === 0) return;
  }
}

function quizWith(id: number) {
  const quiz = questionnaires.find((each) => each.id === id);
  if (!quiz) throw new Refusal(404, `there is no questionnaire ${id}`);
  return quiz;
}

/**
 * Questionnaires are compared as objects, so a session must hold the very one from the list; a
 * copy would not match.
 */
const hasOpen = (data: PlatformData, { username }: Account, quiz: Questionnaire) =>
  data.surveys.some((each) => each.username === username && each.quiz === quiz && isOpen(each));

const answering = [
  signedIn(
    'GET',
    '/rest/WsDataManager/Quizzes',
    {
      username: text,
      activeOnly: flag,
      query: optional(text),
      itemsPerPage: optional(oneOf(String(pageSize))),
      pageNumber: optional(digits),
    },
    (call) => {
      const { username, activeOnly, query = '', itemsPerPage, pageNumber } = call.fields;
      if ((itemsPerPage === undefined) !== (pageNumber === undefined)) {
        throw new Refusal(400, '"itemsPerPage" and "pageNumber" belong together');
      }
      // The default hides whether the query was empty or absent, so the raw field is asked. An
      // absent query filters nothing, because each title contains the empty text.
      if (query === '' && call.fields.query !== undefined) throw new Refusal(400, '"query" is empty');
      if (pageNumber !== undefined && pageNumber < 1) throw new Refusal(400, 'pages are counted from 1');
      const { username: owner } = personInView(call, username);
      // The filters make a new array, so sorting by the latest start leaves the order of
      // data.surveys alone.
      const found = call.data.surveys
        .filter((each) => each.username === owner && (!activeOnly || isOpen(each)))
        .filter((each) => each.quiz.title.toLowerCase().includes(query.toLowerCase()))
        .sort((a, b) => b.start.getTime() - a.start.getTime());
      // Page 3 begins at index 20 and stops before 30. A page past the end is empty, and without a
      // page number the whole list is returned.
      const first = ((pageNumber ?? 1) - 1) * pageSize;
      const page = pageNumber === undefined ? found : found.slice(first, first + pageSize);
      return page.map((each) => survey(each.quiz, each));
    },
  ),
  signedIn('GET', '/rest/WsDataManager/Quiz/:id', { startQuiz: oneOf('true') }, ({ data, account, id }) => {
    // This GET changes the session. It cannot turn a submitted one back into a started one, since
    // openSession refuses that first. Answers given earlier are kept and sent along.
    const session = openSession(data, account, id);
    session.state = 'STARTED';
    return survey(session.quiz, session);
  }),
  signedIn(
    'POST',
    '/rest/WsDataManager/Question/Answer',
    {
      idQuiz: digits,
      idQuestion: digits,
      multipleChoiceItem: optional(digits),
      completePhraseItems: optional(json(list(text))),
    },
    ({ data, account, fields }) => {
      const { idQuiz, idQuestion, multipleChoiceItem, completePhraseItems } = fields;
      // Here idQuiz is the id of the session, not of the questionnaire; the questionnaire is taken
      // from the session.
      const { quiz, answers } = openSession(data, account, idQuiz);
      const position = questionsOf(quiz).findIndex((_, index) => idOfQuestion(quiz, index) === idQuestion);
      if (position === -1) throw new Refusal(404, 'this survey has no such question');
      checkAnswer(quiz, position, multipleChoiceItem, completePhraseItems);
      // checkAnswer lets just one of the two through, and this stores whichever is there: option
      // 12 as "12", phrases as JSON. A new answer to the same question replaces the old one.
      answers.set(idQuestion, String(multipleChoiceItem ?? JSON.stringify(completePhraseItems)));
    },
  ),
  signedIn('POST', '/rest/WsDataManager/Quiz/End', { idQuiz: digits }, ({ data, account, fields }) => {
    const session = openSession(data, account, fields.idQuiz);
    // Has to pass before the state changes, because a submitted session takes no more answers.
    checkComplete(session);
    session.state = 'SUBMITTED';
    session.submitted = new Date();
  }),
];

const assigning = [
  signedIn('GET', '/rest/Mobile/Quiz/Available', { username: optional(text) }, (call) => {
    assignedBy(call.profile);
    const owner = call.fields.username === undefined ? undefined : personInView(call, call.fields.username);
    // Without a user name the full list is returned; with one, questionnaires already open for
    // that person drop out. The estimated duration is half the number of questions, rounded up: 5
    // give 3.
    return questionnaires
      .filter((quiz) => !owner || !hasOpen(call.data, owner, quiz))
      .map((quiz) => ({
        id: quiz.id,
        title: quiz.title,
        category: quiz.category,
        creationDate: new Date(Date.now() - quiz.daysOld * 86_400_000).toISOString(),
        creatorName: quiz.creator,
        numberOfQuestions: questionsOf(quiz).length,
        estimatedDuration: Math.ceil(questionsOf(quiz).length / 2),
      }));
  }),
  signedIn('GET', '/rest/Mobile/Quiz/Details/:id', {}, ({ profile, id }) => {
    assignedBy(profile);
    return survey(quizWith(id));
  }),
  signedIn('GET', '/rest/Mobile/Quiz/Assigned/Patients', { idQuiz: digits }, (call) => {
    assignedBy(call.profile);
    const quiz = quizWith(call.fields.idQuiz);
    // Gives one row for each open session, so a patient with two of them appears twice, with
    // different session ids.
    return patientsOf(call).flatMap((account) =>
      call.data.surveys
        .filter((each) => each.quiz === quiz && each.username === account.username && isOpen(each))
        .map((session) => ({ ...patientSummary(account), idSession: session.id })),
    );
  }),
  signedIn('GET', '/rest/Mobile/Quiz/Unassigned/Patients', { idQuizzes: ids }, (call) => {
    assignedBy(call.profile);
    const quizzes = call.fields.idQuizzes.map(quizWith);
    // One open questionnaire among those asked for is enough to leave a patient out.
    return patientsOf(call)
      .filter((account) => !quizzes.some((quiz) => hasOpen(call.data, account, quiz)))
      .map(patientSummary);
  }),
  signedIn(
    'POST',
    '/rest/Mobile/Quiz/Assign',
    { usernames: inBrackets, idQuizzes: ids, startDate: day, endDate: day },
    (call) => {
      assignedBy(call.profile);
      const { usernames, idQuizzes, startDate, endDate } = call.fields;
      if (usernames.length === 0 || idQuizzes.length === 0)
        throw new Refusal(400, 'there is nothing to assign');
      // The days are compared as text, which agrees with the calendar as long as the year comes
      // first and months and days have two digits. Beginning and ending on the same day is
      // allowed.
      if (endDate < startDate) throw new Refusal(400, 'the survey would end before it begins');
      // Names and ids are looked up before the first survey is added, so a refusal here leaves
      // nothing half assigned.
      const owners = usernames.map((username) => personInView(call, username));
      const quizzes = idQuizzes.map(quizWith);
      for (const { username } of owners) {
        for (const quiz of quizzes) {
          // Three people and two questionnaires make six sessions. The end is moved to the last
          // moment of the end day, so that day still counts.
          call.data.addSurvey(quiz, username, parseISO(startDate), endOfDay(parseISO(endDate)));
        }
      }
    },
  ),
  signedIn('DELETE', '/rest/Mobile/Quiz/Assign/:id', {}, (call) => {
    assignedBy(call.profile);
    const place = call.data.surveys.findIndex((each) => each.id === call.id);
    if (place === -1) throw new Refusal(404, 'there is no such survey');
    // The result is not used: the call is there for the refusal it may raise, and so it stands
    // before the removal.
    personInView(call, call.data.surveys[place]!.username);
    call.data.surveys.splice(place, 1);
  }),
];

export const surveysRoutes = [...answering, ...assigning];
