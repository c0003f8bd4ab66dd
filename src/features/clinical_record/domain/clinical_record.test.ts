import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { connectivityManager } from '@/core/connectivity/connectivity_manager';
import { type BaseController, ViewState } from '@/core/domain/base_controller';
import { sessionManager } from '@/core/session/session_manager';
import { signedInPhoneAt } from '@/core/testing/demo_session';
import { AddNoteController } from '@/features/notes/domain/add_note.controller';
import { FileVisualizationController } from '@/features/notes/domain/file_visualization.controller';
import { FilesScreenController } from '@/features/notes/domain/files_screen.controller';
import { HistoryNoteController } from '@/features/notes/domain/history_note.controller';
import { Attachment } from '@/models/attachment.model';
import { NoteCategory } from '@/models/note_category';
import { PatientModel } from '@/models/patient.model';
import { type DemoPlatform, startDemoPlatform } from '../../../../demo/server';
import { AllergyType } from '../data/allergy.model';
import { AddAllergyController } from './add_allergy.controller';
import { ClinicalAddDiseaseController } from './clinical_add_disease.controller';
import { ClinicalChooseDiseaseController } from './clinical_choose_disease.controller';
import { ClinicalDataController } from './clinical_data.controller';
import { MedicationHistoryController } from './medication_history.controller';

let demo: DemoPlatform;
beforeAll(async () => {
  demo = await startDemoPlatform({ port: 0, log: () => {} });
});
afterAll(() => demo.stop());
beforeEach(() => demo.reset());

async function signIn(username: string, patient?: string) {
  const phone = await signedInPhoneAt(demo, username);
  connectivityManager.init();
  const account = patient && demo.data.account(patient);
  sessionManager.selectedPatient = account
    ? new PatientModel({ username: patient, idEntity: account.idEntity })
    : null;
  return phone;
}

async function loaded<C extends BaseController>(controller: C) {
  await expect.poll(() => controller.viewState).not.toBe(ViewState.busy);
  return controller;
}

const asked = (path: string) => demo.received.filter((each) => each.path.endsWith(path));

test('a carer sees the severe allergies first, and what has just been added', async () => {
  await signIn('marco', 'anna');
  const record = await loaded(new ClinicalDataController());
  const names = () => record.allergies.map(({ allergenDesignation }) => allergenDesignation);
  expect(names()).toEqual(['Acetylsalicylic acid', 'Penicillin', 'Birch pollen', 'Egg']);
  expect(record.chronicDiseases).toHaveLength(2);

  const form = await loaded(new AddAllergyController());
  form.setSelectedType(AllergyType.food);
  const [peanut] = await form.searchAllergy('pean');
  form.setSelectedAllergy(peanut!);
  form.setSelectedReaction(form.searchReaction('ANAPH')[0]!);
  form.setSelectedCategory(form.categories[0]!);
  form.setSelectedSeverity(form.severities.at(-1)!);
  form.setLastReaction(new Date(2026, 2, 5));
  expect(await form.addAllergy()).toBe(true);
  await expect.poll(names).toContain('Peanut');
  expect(record.allergies.find((each) => each.allergenDesignation === 'Peanut')).toMatchObject({
    lastReactionDate: '2026-03-05',
    reactionSeverity: { designation: 'Severe' },
  });
  expect(demo.refusals).toEqual([]);
  record.dispose();
});

test('what is typed over a choice takes the choice back', async () => {
  await signIn('marco', 'anna');
  const disease = new ClinicalAddDiseaseController();
  disease.setSelectedDisease((await disease.searchDisease('asth'))[0]!);
  expect(disease.canKeep).toBe(true);
  disease.setDiseaseText('Asthm');
  expect(disease.canKeep).toBe(false);

  const allergy = await loaded(new AddAllergyController());
  allergy.setSelectedAllergy((await allergy.searchAllergy('egg'))[0]!);
  allergy.setAllergyText('Eg');
  expect(allergy.selectedAllergy).toBeNull();
});

test('a record that can’t be read in part shows none of it, until it can', async () => {
  await signIn('anna');
  demo.faults.add({ path: '*/Allergies', status: 500, times: 1 });
  const record = await loaded(new ClinicalDataController());
  expect(record.viewState).toBe(ViewState.error);
  await record.load();
  expect(record.viewState).toBe(ViewState.idle);
  expect(record.allergies).toHaveLength(4);
  record.dispose();
});

test('an informal carer asks for reports alone', async () => {
  await signIn('marco', 'anna');
  sessionManager.credentials = sessionManager.credentials.copyWith({ profile: 'ICT' });
  demo.received.length = 0;
  const record = await loaded(new ClinicalDataController());
  await loaded(new HistoryNoteController());
  expect(demo.received.map(({ path, fields }) => [path, fields.noteCategory])).toEqual([
    [expect.stringMatching(/Note$/), '4'],
    [expect.stringMatching(/Note$/), '4'],
  ]);
  record.dispose();
});

test('a history is read page by page, and goes on after a failure', async () => {
  await signIn('anna');
  const history = await loaded(new MedicationHistoryController());
  expect(history.items).toHaveLength(10);
  demo.faults.add({ path: '*/Medication', drop: 'before', times: 1 });
  await history.getNextPage();
  expect(history).toMatchObject({ hasNextPageFailed: true, viewState: ViewState.idle });
  await history.getNextPage();
  expect(history.items).toHaveLength(16);
  await history.getNextPage();
  await history.getNextPage();
  expect(asked('/Medication')).toHaveLength(4);
});

test('notes go on after a page from which the server has left some out', async () => {
  await signIn('anna');
  const history = await loaded(new HistoryNoteController());
  expect(history.items).toHaveLength(9);
  while (!history.isLastPage) await history.getNextPage();
  const { notes } = demo.data.clinicalRecord;
  const visible = notes.filter(({ username, isPrivate }) => username === 'anna' && !isPrivate);
  expect(history.items).toHaveLength(visible.length);
});

test('notes of an earlier filter don’t come into the list', async () => {
  await signIn('marco', 'anna');
  const history = await loaded(new HistoryNoteController());
  demo.faults.add({ path: '*/Note', delayMs: 150, times: 1 });
  history.setSelectedCategory(NoteCategory.health);
  history.setSelectedCategory(NoteCategory.social);
  await loaded(history);
  await new Promise((resolve) => setTimeout(resolve, 250));
  expect(new Set(history.items.map(({ category }) => category))).toEqual(new Set([NoteCategory.social]));
});

test('a note reaches the server with its files, or stays as it was written', async () => {
  await signIn('anna');
  const file = new File([new Uint8Array([0, 255, 7])], 'values.csv');
  const note = new AddNoteController([file]);
  note.setDescription('Slept well & long');
  demo.faults.add({ path: '*/Note', status: 500, times: 1 });
  expect(await note.sendNote()).toBe(false);
  expect(note).toMatchObject({ description: 'Slept well & long', isSending: false });
  expect(await note.sendNote()).toBe(true);
  const sent = demo.data.clinicalRecord.notes.at(-1)!;
  expect(sent).toMatchObject({ username: 'anna', message: 'Slept well & long', category: 'REPORT' });
  expect(sent.files.map(({ name, bytes }) => [name, [...bytes]])).toEqual([['values.csv', [0, 255, 7]]]);
});

test('a carer’s note goes into the record that is open', async () => {
  await signIn('marco', 'henk');
  const note = await loaded(new AddNoteController([]));
  note.setDescription('Call again on Monday');
  await note.sendNote();
  expect(demo.data.clinicalRecord.notes.at(-1)).toMatchObject({ username: 'henk', category: 'HEALTH' });
});

test('files are searched by the server, and on the phone without a network', async () => {
  const phone = await signIn('anna');
  const files = await loaded(new FilesScreenController('anna'));
  const names = () => files.shownAttachments.map(({ attachment }) => attachment?.name);
  expect(names().slice(0, 4)).toEqual(['eye clinic.pdf', 'retina.png', 'pressures.csv', undefined]);
  files.setSearchTerm('pr');
  expect(asked('/Note')).toHaveLength(1);
  files.setSearchTerm('press');
  await loaded(files);
  expect(names()).toEqual(['pressures.csv']);
  await files.refresh();
  phone.setNetwork('none');
  await expect.poll(() => connectivityManager.hasConnectivity).toBe(false);
  files.setSearchTerm('ÉYE');
  expect(names()).toEqual(['eye clinic.pdf']);
});

test('the catalogue leads from a chapter to a disease, and back', async () => {
  await signIn('marco', 'anna');
  const chosen: (string | null)[] = [];
  const catalogue = new ClinicalChooseDiseaseController((levels) => {
    chosen.push(...levels.map(({ code }) => code));
  });
  await loaded(catalogue);
  const open = (name: string) =>
    catalogue.open(catalogue.shownEntries.find(({ description }) => description?.includes(name))!);
  await open('Heart and blood');
  await open('High blood pressure');
  await open('Secondary');
  expect(catalogue.isLastLevel).toBe(true);
  catalogue.closeLast();
  expect(catalogue.isLastLevel).toBe(false);
  await open('Essential');
  catalogue.selectDisease();
  expect(chosen).toEqual(['09', 'I10-I15', 'I10']);
});

const kinds = [
  ['Report.PDF', 'pdf'],
  ['a.b.pdf', 'pdf'],
  ['photo.JPG', 'image'],
  ['data.csv', 'csv'],
  ['notes.txt', 'none'],
  ['pdf', 'pdf'],
  ['letter', 'none'],
] as const;

test.each(kinds)('%s is shown as %s', async (name, kind) => {
  await signIn('anna');
  expect(new FileVisualizationController(new Attachment({ name })).fileType).toBe(kind);
});

test('a table is left among the downloads', async () => {
  const phone = await signIn('anna');
  const files = await loaded(new FilesScreenController('anna'));
  const { attachment } = files.shownAttachments.find((row) => row.attachment?.name === 'pressures.csv')!;
  await loaded(new FileVisualizationController(attachment!));
  const [saved] = phone.surroundings.savedFiles;
  expect(await saved!.text()).toContain('1;128;131');
});
