import { EventStream } from '@/utils/event_stream';

export enum MeasurementEvent {
  editComment = 'editComment',
}

export enum SurveysEvent {
  assignPatientSurvey = 'assignPatientSurvey',
  unAssignPatientSurvey = 'unAssignPatientSurvey',
}

export enum HelpMaterialEvent {
  assignHelpVideo = 'assignHelpVideo',
  unassignHelpVideo = 'unassignHelpVideo',
}

export enum DiseaseEvent {
  addDisease = 'addDisease',
}

export enum AllergyEvent {
  addAllergy = 'addAllergy',
}

export enum NoteEvent {
  addNote = 'addNote',
}

/** Where a feature tells all screens that a record has changed, so that they load it anew. */
export const Listeners = {
  measurementListener: new EventStream<MeasurementEvent>(),
  surveysListener: new EventStream<SurveysEvent>(),
  helpMaterialListener: new EventStream<HelpMaterialEvent>(),
  diseaseListener: new EventStream<DiseaseEvent>(),
  allergyListener: new EventStream<AllergyEvent>(),
  noteListener: new EventStream<NoteEvent>(),
  /** The form that has added something to the record in view is still open, and leads there. */
  seenAdditionListener: new EventStream<void>(),
};
