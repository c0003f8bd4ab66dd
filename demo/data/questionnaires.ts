/** A question with its possible answers, or a sentence in which each "_" is a blank. */
interface QuestionText {
  /**
   * In the catalogue below each question has either options or a sentence, never both, though the
   * type does not enforce it.
   */
  text: string;
  options?: string[];
  sentence?: string;
  /** For each option the position of the question that follows it; 0 ends the questionnaire. */
  next?: number[];
}

/**
 * Parts only group questions under a title. Positions count on through all parts: in questionnaire
 * 7, "How often were you tired?" opens the second part and has position 2, not 0.
 */
interface Part {
  title: string;
  questions: QuestionText[];
}

/** A questionnaire of the catalogue. */
export interface Questionnaire {
  /**
   * Must be unique, as the ids of questions and options are computed from it.
   */
  id: number;
  title: string;
  category: string;
  creator: string;
  /** "LIKERT" and "PROCEDURE" are scored. */
  type: 'LIKERT' | 'PROCEDURE' | 'QUESTIONNAIRE';
  daysOld: number;
  parts: Part[];
}

/**
 * An option is known by its place in the list, so reordering one of these lists changes what an
 * option id means.
 */
const often = ['Never', 'On some days', 'On most days', 'Every day'];
const howMuch = ['Not at all', 'A little', 'Quite a lot', 'Very much'];
/**
 * "No" is option 0, so in a "next" list the first number belongs to "No": [3, 1] sends "No" to
 * position 3 and "Yes" to position 1.
 */
const noYes = ['No', 'Yes'];

/**
 * The questions share one options array rather than copies of it. They have no "next", so they are
 * asked in order.
 */
const asked = (options: string[], ...texts: string[]) => texts.map((text) => ({ text, options }));

/**
 * The numbers in "next" are positions, so inserting or moving a question means adjusting them in
 * that questionnaire. Since 0 means the end, no answer can lead back to the first question.
 */
export const questionnaires: readonly Questionnaire[] = [
  {
    id: 7,
    title: 'Your mood in the last two weeks',
    category: 'Wellbeing',
    creator: 'Marco Bellini',
    type: 'LIKERT',
    daysOld: 420,
    parts: [
      {
        title: 'Mood',
        questions: asked(often, 'How often did you feel down?', 'How often did nothing give you pleasure?'),
      },
      {
        title: 'Strength',
        questions: asked(often, 'How often were you tired?', 'How often did you sleep badly?'),
      },
    ],
  },
  {
    id: 12,
    title: 'Swollen feet and short breath',
    category: 'Heart',
    creator: 'Marco Bellini',
    type: 'PROCEDURE',
    daysOld: 310,
    parts: [
      {
        title: 'Signs',
        questions: [
          { text: 'Are your feet or ankles swollen today?', options: noYes, next: [3, 1] },
          { text: 'Do your shoes feel tighter than yesterday?', options: noYes, next: [3, 2] },
          {
            text: 'Have you gained weight since yesterday?',
            options: ['No', 'Up to 1 kg', 'More than 1 kg'],
            next: [3, 3, 4],
          },
          {
            text: 'Do you get out of breath when you lie down?',
            options: ['No', 'Sometimes', 'Every time'],
            next: [0, 0, 4],
          },
          {
            text: 'Please call the health centre today. Will somebody help you with that?',
            options: ['I can call myself', 'I need help'],
            next: [0, 0],
          },
        ],
      },
    ],
  },
  {
    id: 15,
    title: 'Your breathing',
    category: 'Lungs',
    creator: 'Sofia Marques',
    type: 'LIKERT',
    daysOld: 205,
    parts: [
      {
        title: 'Day',
        questions: asked(
          howMuch,
          'How much did you cough this week?',
          'How much does climbing one flight of stairs take your breath away?',
          'How much does your breathing keep you from leaving the house?',
        ),
      },
      { title: 'Night', questions: asked(howMuch, 'How much does your breathing disturb your sleep?') },
    ],
  },
  {
    id: 18,
    title: 'How do you get on with your medication?',
    category: 'Medication',
    creator: 'Marco Bellini',
    type: 'QUESTIONNAIRE',
    daysOld: 130,
    parts: [
      {
        title: 'Taking it',
        questions: [
          {
            text: 'Did you miss a dose in the last seven days?',
            options: ['No', 'Once', 'More than once'],
            next: [2, 1, 1],
          },
          {
            text: 'What makes it hard to take your medicine on time?',
            options: [
              'Nothing',
              'I forget it',
              'It makes me feel unwell',
              'I find the boxes and blisters hard to open, or can’t read what is written on them',
            ],
          },
          { text: 'Would you like to talk about it with your care team?', options: noYes },
        ],
      },
    ],
  },
  {
    id: 21,
    title: 'Pain diary',
    category: 'Wellbeing',
    creator: 'Sofia Marques',
    type: 'QUESTIONNAIRE',
    daysOld: 96,
    parts: [
      {
        title: 'Pain',
        questions: [
          { text: 'Were you in pain today?', options: noYes },
          { text: 'Where and when?', sentence: 'It hurt in my _ for about _ minutes.' },
          { text: 'Anything else?', sentence: '_ ' },
        ],
      },
    ],
  },
  {
    id: 24,
    title: 'Eating and drinking',
    category: 'Nutrition',
    creator: 'Marco Bellini',
    type: 'QUESTIONNAIRE',
    daysOld: 61,
    parts: [
      {
        title: 'Yesterday',
        questions: [
          { text: 'How many glasses of water did you drink?', options: ['0 to 3', '4 to 6', '7 or more'] },
        ],
      },
    ],
  },
  {
    id: 27,
    title: 'Água e sal: o que mudou?',
    category: 'Nutrition',
    creator: 'Sofia Marques',
    type: 'QUESTIONNAIRE',
    daysOld: 12,
    parts: [
      { title: 'Sal', questions: asked(['Sim', 'Não'], 'Usou sal na comida ontem?', 'Bebeu menos água?') },
    ],
  },
];

/**
 * Flattens the parts in order; the index in this list is the position that the functions below and
 * "next" use.
 */
export const questionsOf = ({ parts }: Questionnaire) => parts.flatMap(({ questions }) => questions);

/** Ids are the platform's own: an answer names the question and the option by them. */
export const idOfQuestion = (quiz: Questionnaire, position: number) => quiz.id * 100 + position + 1;
/**
 * In questionnaire 7, position 2 has the question id 703, and its option 1 has the id 7032. Ids
 * stay distinct for up to ten options: an eleventh would get 7041, which is the first option of
 * question 704.
 */
export const idOfOption = (quiz: Questionnaire, position: number, option: number) =>
  idOfQuestion(quiz, position) * 10 + option + 1;

/** Where an answer leads: 0 after the last question. */
export function nextPosition(quiz: Questionnaire, position: number, option: number) {
  // The position has to exist: one beyond the last question throws on the next line.
  const questions = questionsOf(quiz);
  // An explicit target wins, and "??" lets a 0 through as the end. Without one the next question
  // in order follows, and the remainder turns the step past the last one into 0. In questionnaire
  // 18, "No" to the first question jumps to position 2, skipping the question about what makes it
  // hard; from there (2 + 1) % 3 gives 0 and ends it.
  return questions[position]!.next?.[option] ?? (position + 1) % questions.length;
}
