import { integer, listOf, nested, optional, record, text } from '@/models/record';

/** One answer of a multiple-choice question. */
export class Option extends record({
  id: optional(integer),
  text: optional(text),
  /** The position of the question that follows this answer; 0 ends the survey. */
  nextQuestion: optional(integer),
}) {}

class CompletePhrase extends record({ sentence: optional(text) }) {}
class MultipleChoice extends record({ options: listOf(nested(() => Option)) }) {}

class QuestionType extends record({
  completePhrase: optional(nested(() => CompletePhrase)),
  multipleChoice: optional(nested(() => MultipleChoice)),
}) {}

/** How the blanks of a sentence are filled in. */
export enum CompletePhraseInputTypeEnum {
  /** One free text. */
  textArea = 'textArea',
  /** A column of fields, each with its label. */
  multipleInputs = 'multipleInputs',
  /** Blanks inside a running sentence. */
  textCompletePhrase = 'textCompletePhrase',
  /** There is no sentence. */
  other = 'other',
}

export class Question extends record({
  id: optional(integer),
  text: optional(text),
  /** The chosen option's id, or the texts of the blanks as a JSON list; absent while nothing is answered. */
  answer: optional(text),
  questionType: nested(() => QuestionType),
}) {
  get hasCompletePhrase() {
    return this.questionType.completePhrase !== null;
  }

  get hasMultipleChoice() {
    return this.questionType.multipleChoice !== null;
  }

  get options(): readonly Option[] {
    return this.questionType.multipleChoice?.options ?? [];
  }

  /** Each "_" stands for a blank. */
  get sentence() {
    return this.questionType.completePhrase?.sentence ?? '';
  }

  get selectedOption(): Option | null {
    return this.options.find((option) => this.isChosen(option)) ?? null;
  }

  /** A stored choice that is no longer offered has to be made anew. */
  get isAnswered() {
    return this.hasMultipleChoice ? this.selectedOption !== null : this.answer !== null;
  }

  isChosen({ id }: Option) {
    return id !== null && String(id) === this.answer;
  }

  get typeInputSentence(): CompletePhraseInputTypeEnum {
    if (this.sentence === '') return CompletePhraseInputTypeEnum.other;
    if (this.sentence === '_ ') return CompletePhraseInputTypeEnum.textArea;
    if (this.sentence.startsWith('_ ')) return CompletePhraseInputTypeEnum.multipleInputs;
    return CompletePhraseInputTypeEnum.textCompletePhrase;
  }
}
