import { getIt, register } from '@/core/injection/get_it';
import { BaseRepository } from '@/network/base_repository';
import { type Assignment, SurveysDataSource, type SurveysQuery } from './surveys.data_source';

/** Surveys, their answers and their assignments. What fails is logged and answered with null, or false. */
export class SurveysRepository extends BaseRepository {
  constructor(private readonly dataSource: SurveysDataSource) {
    super();
  }

  getSurveys(query: SurveysQuery) {
    return this.attempt('getSurveys', () => this.dataSource.getSurveys(query), null);
  }

  getSurveyToAnswer(idSession: number) {
    return this.attempt('getSurveyToAnswer', () => this.dataSource.getSurveyToAnswer(idSession), null);
  }

  answerSurveyQuestion(answer: string, idQuestion: number, idSession: number) {
    const work = () => this.dataSource.answerSurveyQuestion(answer, idQuestion, idSession);
    return this.succeeds('answerSurveyQuestion', work);
  }

  answerCompletePhraseSurveyQuestion(idQuestion: number, answer: string, idSession: number) {
    const work = () => this.dataSource.answerCompletePhraseSurveyQuestion(idQuestion, answer, idSession);
    return this.succeeds('answerCompletePhraseSurveyQuestion', work);
  }

  endSurvey(idSession: number) {
    return this.succeeds('endSurvey', () => this.dataSource.endSurvey(idSession));
  }

  /** The catalogue, or what of it one patient may get. */
  getAvailableSurveys({ username }: { username?: string } = {}) {
    return this.attempt('getAvailableSurveys', () => this.dataSource.getAvailableSurveys(username), null);
  }

  getSurvey(id: number) {
    return this.attempt('getSurvey', () => this.dataSource.getSurvey(id), null);
  }

  getSurveyAssignedPatients(id: number) {
    const work = () => this.dataSource.getSurveyAssignedPatients(id);
    return this.attempt('getSurveyAssignedPatients', work, null);
  }

  /** Patients who may still get all of these questionnaires. */
  getUnassignedSurveysPatients(ids: readonly number[]) {
    const work = () => this.dataSource.getUnassignedSurveysPatients(ids);
    return this.attempt('getUnassignedSurveysPatients', work, null);
  }

  assignSurveys(assignment: Assignment) {
    return this.succeeds('assignSurveys', () => this.dataSource.assignSurveys(assignment));
  }

  deleteSurvey(idSession: number, idQuiz: number | null) {
    return this.succeeds('deleteSurvey', () => this.dataSource.deleteSurvey(idSession, idQuiz));
  }
}

register(SurveysRepository, () => new SurveysRepository(getIt(SurveysDataSource)));
