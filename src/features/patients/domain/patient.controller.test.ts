import { expect, test } from 'vitest';
import { ViewState } from '@/core/domain/base_controller';
import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { demoPlatform, signedInPhoneAt } from '@/core/testing/demo_session';
import { PatientModel, type PatientStatus } from '@/models/patient.model';
import { PatientsRepository } from '../data/patients.repository';
import { PatientController } from './patient.controller';
import { PatientFilter } from './patient_filter';
import { nothingToCount } from './patient_health';

const demo = await demoPlatform();

async function controllerOf(username: string) {
  await signedInPhoneAt(demo, username);
  const controller = new PatientController(getIt(PatientsRepository));
  await expect.poll(() => controller.viewState).not.toBe(ViewState.busy);
  return controller;
}

const people = [
  ['José Núñez', 'North', { numberOfMeasurementsRed: 1, numberOfMeasurementsOrange: 5 }],
  ['Ana Dias', 'North', { numberOfMeasurementsOrange: 3, numberOfTasks: 1 }],
  ['Bea Costa', 'South', { numberOfMeasurementsRed: 2 }],
  ['Rui Josefino', 'South', { numberOfTasks: 4 }],
  ['Eva Reis', 'South', null],
] as const;

/** The server says nothing about who has nothing to count. */
function controllerOfFive({ listed = (patient: PatientModel) => patient } = {}) {
  const patients = people.map(
    ([name, institutionName], idEntity) => new PatientModel({ ...blank, idEntity, name, institutionName }),
  );
  const statuses = people.flatMap(([, , counts], index) =>
    counts ? nothingToCount(patients[index]!).copyWith(counts as Partial<PatientStatus>) : [],
  );
  const repository = {
    getPatients: async () => patients.map(listed),
    getPatientsStatus: async () => statuses,
  };
  return new PatientController(repository as unknown as PatientsRepository);
}
const blank = PatientModel.fromJson({});

const names = (list: readonly { name: string | null }[]) => list.map(({ name }) => name?.split(' ')[0]);

test.each([
  ['as in the other list', (id: number | null) => id],
  ['missing', () => null],
  ['another', (id: number | null) => id! + 100],
])('a carer sees who needs attention, the worst first, with the ids of the patients %s', async (_, idOf) => {
  await signedInPhoneAt(demo, 'marco');
  const controller = controllerOfFive({
    listed: (patient) => patient.copyWith({ idEntity: idOf(patient.idEntity) }),
  });
  await expect.poll(() => controller.viewState).toBe(ViewState.idle);
  expect(names(controller.criticalPatients)).toEqual(['Bea', 'José', 'Ana']);
  expect(names(controller.patientsWithPendingTasks)).toEqual(['Rui', 'Ana']);
  const { patientsWithRedMeasurements, patientsWithOrangeMeasurements, patientsStable } = controller;
  expect([patientsWithRedMeasurements, patientsWithOrangeMeasurements, patientsStable]).toEqual([2, 1, 2]);
  // Each row tells it too.
  controller.setFilter(PatientFilter.critical);
  expect(names(controller.filteredPatients)).toEqual(['José', 'Bea']);
});

test.each([
  [PatientFilter.critical, '', ['José', 'Bea']],
  [PatientFilter.alert, '', ['Ana']],
  [PatientFilter.good, '', ['Rui', 'Eva']],
  [PatientFilter.tasks, 'jose', ['Rui']],
  [PatientFilter.noTasks, '', ['José', 'Bea', 'Eva']],
  [PatientFilter.criticalAndAlert, 'NUÑ', ['José']],
  [PatientFilter.institution, '', ['José', 'Ana']],
  [PatientFilter.none, 'zzz', []],
])('the filter "%s" and the search for "%s" leave %j', async (filter, term, left) => {
  await signedInPhoneAt(demo, 'marco');
  const controller = controllerOfFive();
  await expect.poll(() => controller.viewState).toBe(ViewState.idle);
  controller.setFilter(filter, 'North');
  controller.setSearchTerm(term);
  expect(names(controller.filteredPatients)).toEqual(left);
  await controller.getData();
  expect(controller.filter).toBe(PatientFilter.none);
});

test('nothing of one carer’s patients is left for the next person', async () => {
  const controller = await controllerOf('marco');
  expect(names(controller.filteredPatients)).toContain('Henk');
  controller.setSearchTerm('henk');
  await sessionManager.logOut();
  expect([controller.patients, controller.searchTerm, controller.institutions]).toEqual([null, '', []]);
});

test.each(['*/Patients', '*/Patients/Status'])(
  'a failure of %s is not taken for "no patients"',
  async (path) => {
    demo.faults.add({ path, status: 403, times: 1 });
    const controller = await controllerOf('marco');
    expect(controller.viewState).toBe(ViewState.error);
    await controller.getData();
    expect(controller.viewState).toBe(ViewState.idle);
  },
);

test('a patient has no patients, and asks for none', async () => {
  await controllerOf('anna');
  expect(demo.received.filter(({ path }) => path.includes('/Patients'))).toEqual([]);
});
