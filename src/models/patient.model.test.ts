/*
 * Checks what the two patient records do with absent and null fields when they are read and
 * written back.
 */
import { expect, test } from 'vitest';
import { PatientModel, PatientStatus } from './patient.model';

test('a patient of whom little is known keeps every key', () => {
  // An `optional` field is written as null, an `omittable` one would lose its key.
  expect(PatientModel.fromJson({ idEntity: 7 }).toJson()).toEqual({
    idEntity: 7,
    name: null,
    username: null,
    imgUrl: null,
    idAcademicDegree: null,
    institutionName: null,
  });
});

test('a status without one of its counters is refused', () => {
  const status = {
    idEntity: 7,
    name: 'Ana',
    imgUrl: '',
    numberOfAlerts: 1,
    numberOfNotifications: 2,
    numberOfMeasurementsRed: 3,
    numberOfMeasurementsOrange: 4,
    numberOfTasks: 5,
    numberOfUnreadMessages: 6,
    numberOfMeasurementsNotExecuted: 7,
  };
  expect(PatientStatus.fromJson(status).toJson()).toEqual(status);
  // numberOfTasks has no default, so null throws; a null numberOfAlerts would read as 0.
  expect(() => PatientStatus.fromJson({ ...status, numberOfTasks: null })).toThrow('numberOfTasks');
});
