/*
 * Keeps allergies, diseases, medications, notes and attached files in memory and fills them with
 * sample data. Seeding reckons its dates from the given day, so the data looks equally recent
 * whenever it runs. Names of allergens and reactions are resolved through the catalogue, while
 * diseases keep only their code. An attachment goes into the record's files first, and the note
 * then holds the stored file.
 */
import { format, set, subDays, subMonths, subYears } from 'date-fns';
import { type AllergyKind, allergens, type Coded, reactionData } from './clinical_catalogue';
import { Files, plainPdf, type StoredFile, scannedPdf } from './files';
import { paintedPng } from './painted_png';

export interface Allergy {
  id: number;
  username: string;
  kind: AllergyKind;
  allergen: Coded;
  reaction: Coded;
  category: Coded;
  severity: Coded;
  /**
   * A day as yyyy-MM-dd, like the other dates held as strings here.
   */
  lastReaction: string;
  registered: string;
}

export interface Disease {
  id: number;
  username: string;
  /** In the catalogue. */
  code: string;
  chronic: boolean;
  startDate: string;
  registered: string;
}

export interface Medication {
  username: string;
  medicationId: number;
  activeSubstanceName: string;
  dosage: string;
  form: string;
  indications: string | null;
  medicine: string;
  /**
   * Either a rhythm such as 'WEEKLY', with timesOfDay null, or 'TIMES_OF_DAY', with the times
   * listed there.
   */
  type: string;
  timesOfDay: string[] | null;
  startDate: string;
  /**
   * Null while no end is set; it may also lie in the future.
   */
  endDate: string | null;
}

export type NoteKind = 'OTHER' | 'HEALTH' | 'SOCIAL' | 'REPORT';

export interface Note {
  idNote: number;
  /** Whose record it stands in, and who has written it. */
  username: string;
  author: string;
  at: Date;
  message: string;
  category: NoteKind;
  isPrivate: boolean;
  isHighlight: boolean;
  alertMessage: string;
  files: readonly StoredFile[];
}

/**
 * Uses local time, so a moment shortly after midnight belongs to the new local day.
 */
const isoDay = (date: Date) => format(date, 'yyyy-MM-dd');

/**
 * Throws instead of returning undefined, so a misspelt name stops the seeding at once and no
 * allergy is left without its code.
 */
const byName = (entries: readonly Coded[], name: string) => {
  const found = entries.find(({ designation }) => designation === name);
  if (!found) throw new Error(`The catalogue has no "${name}"`);
  return found;
};

/** What is known about the patients' health, besides their measurements. */
export class ClinicalRecord {
  readonly allergies: Allergy[] = [];
  readonly diseases: Disease[] = [];
  readonly medications: Medication[] = [];
  readonly notes: Note[] = [];
  /**
   * Each record counts its own file ids, so an id means something only together with its record.
   */
  readonly files = new Files();

  /**
   * The id comes from the length, 7001 for the first, and stays unique only while nothing is
   * removed. Diseases start at 7101 and medications at 7201, so numbers differ between the lists
   * only up to a hundred entries in each.
   */
  addAllergy(allergy: Omit<Allergy, 'id' | 'registered'>, today = new Date()) {
    this.allergies.push({ id: 7001 + this.allergies.length, registered: isoDay(today), ...allergy });
  }

  addDisease(disease: Omit<Disease, 'id' | 'registered'>, today = new Date()) {
    this.diseases.push({ id: 7101 + this.diseases.length, registered: isoDay(today), ...disease });
  }

  /**
   * Unlike the two methods above it fills in no date: the caller gives the moment of writing in
   * `at`.
   */
  addNote(note: Omit<Note, 'idNote'>) {
    this.notes.push({ idNote: 7301 + this.notes.length, ...note });
  }
}

/**
 * The defaults of a seeded note. Notes without attachments share this one empty array, so it must
 * never be changed in place.
 */
const unobtrusive = { isPrivate: false, isHighlight: false, alertMessage: '', files: [] };

/**
 * Expects a fresh record, since a second call would append everything again. The four steps don't
 * read each other's results, so their order is free.
 */
export function seedClinicalRecord(record: ClinicalRecord, today: Date) {
  seedAllergies(record, today);
  seedDiseases(record, today);
  seedMedications(record, today);
  seedNotes(record, today);
}

function seedAllergies(record: ClinicalRecord, today: Date) {
  const { reactions, categories, severities } = reactionData;
  // All but the kind are designations and must match the catalogue letter for letter.
  const rows: [kind: AllergyKind, name: string, reaction: string, category: string, severity: string][] = [
    ['OTHER', 'Birch pollen', 'Itchy eyes', 'Skin and mucous membranes', 'Mild'],
    ['FOOD', 'Egg', 'Nausea', 'Stomach and bowels', 'Mild'],
    ['MEDICINE', 'Acetylsalicylic acid', 'Shortness of breath', 'Breathing and airways', 'Severe'],
    ['MEDICINE', 'Penicillin', 'Urticaria', 'Skin and mucous membranes', 'Severe'],
  ];
  // The index spreads the last reactions seven months apart: 7, 14, 21 and 28 months ago.
  for (const [index, [kind, name, reaction, category, severity]] of rows.entries()) {
    record.addAllergy(
      {
        username: 'anna',
        kind,
        allergen: byName(allergens[kind], name),
        reaction: byName(reactions, reaction),
        category: byName(categories, category),
        severity: byName(severities, severity),
        lastReaction: isoDay(subMonths(today, 7 * (index + 1))),
      },
      today,
    );
  }
}

function seedDiseases(record: ClinicalRecord, today: Date) {
  // The given date is the start of the disease; the registration is today for each of them.
  const add = (username: string, code: string, chronic: boolean, date: Date) =>
    record.addDisease({ username, code, chronic, startDate: isoDay(date) }, today);
  add('anna', 'I10', true, subYears(today, 12));
  add('anna', 'E11.9', true, subYears(today, 6));
  add('anna', 'J02', false, subDays(today, 40));
  add('henk', 'I50', true, subYears(today, 2));
}

function seedMedications(record: ClinicalRecord, today: Date) {
  // Counted here because medications are pushed straight into the list, without a method of the
  // record that would number them.
  let medicationId = 7201;
  // `from` and `to` are days before today, and no `to` means no end. A list as the type gives the
  // times of day, a string is the type itself.
  const add = (
    [activeSubstanceName, form, dosage, medicine]: [string, string, string, string],
    type: string | string[],
    from: number,
    to?: number,
  ) =>
    record.medications.push({
      username: 'anna',
      medicationId: medicationId++,
      ...{ activeSubstanceName, form, dosage, medicine },
      indications: null,
      type: typeof type === 'string' ? type : 'TIMES_OF_DAY',
      timesOfDay: typeof type === 'string' ? null : type,
      startDate: isoDay(subDays(today, from)),
      endDate: to === undefined ? null : isoDay(subDays(today, to)),
    });
  add(['Metformin', 'Tablet', '850 mg', 'Metformin Rosewood'], ['BREAKFAST', 'DINNER'], 900);
  add(['Lisinopril', 'Tablet', '10 mg', 'Lisinopril Rosewood'], ['BREAKFAST'], 700);
  // The negative end lies five days ahead, so this one is still being taken.
  add(['Paracetamol', 'Tablet', '500 mg', 'Paracetamol Juniper'], 'WHEN_NEEDED', 40, -5);
  add(['Vitamin D', '', '', 'Sunny drops'], 'WEEKLY', 400);
  // Twelve finished courses, 100 days apart: the first ran from 100 to 94 days ago, the last from
  // 1200 to 1194.
  for (let course = 1; course <= 12; course += 1) {
    add(['Throat lozenges', 'Lozenge', '', ''], 'EVERY_4_HOURS', 100 * course, 100 * course - 6);
  }
}

/** Days ago, the time, who, what about, and the words. */
const notes: readonly [number, string, 'anna' | 'marco', NoteKind, string, Partial<Note>?][] = [
  [
    1,
    '10:12',
    'marco',
    'HEALTH',
    'Blood pressure is well within its limits since the change of dose. Keep lisinopril at 10 mg, measure every morning, and look at the readings together in two weeks.',
    { isHighlight: true },
  ],
  [1, '09:05', 'marco', 'SOCIAL', 'Her daughter stays with her until Sunday.'],
  [
    3,
    '17:40',
    'marco',
    'HEALTH',
    'Felt dizzy after lunch on two days.',
    { isPrivate: true, alertMessage: 'Ask about it at the next call.' },
  ],
  [12, '08:30', 'marco', 'OTHER', 'Has a new phone number.'],
  [45, '11:00', 'marco', 'SOCIAL', 'Walks to the river every morning now.'],
];

function seedNotes(record: ClinicalRecord, today: Date) {
  const { files } = record;
  const add = (
    days: number,
    time: string,
    note: Pick<Note, 'author' | 'category' | 'message'> & Partial<Note>,
  ) => {
    const [hours, minutes] = time.split(':').map(Number);
    // Clears seconds and milliseconds too, which would otherwise be carried over from the moment
    // in `today`.
    const at = set(subDays(today, days), { hours, minutes, seconds: 0, milliseconds: 0 });
    // Later spreads win, so what a note brings replaces the defaults: `isHighlight: true`
    // overrides the false of unobtrusive.
    record.addNote({ username: 'anna', at, ...unobtrusive, ...note });
  };
  // Where a row has no sixth element, `more` is undefined, and spreading that adds nothing.
  for (const [days, time, author, category, message, more] of notes) {
    add(days, time, { author, category, message, ...more });
  }
  // Without `as const` the category would widen to string and no longer fit NoteKind.
  const report = { author: 'anna', category: 'REPORT' } as const;
  const readings = 'day;morning;evening\n1;128;131\n2;126;127\n3;131;129\n';
  add(2, '14:20', {
    ...report,
    message: 'The letter from the eye clinic',
    files: [
      files.add(
        'eye clinic.pdf',
        plainPdf(['Riverside Day Clinic', '', 'Both eyes healthy.', 'Next visit in a year.']),
      ),
      files.add('retina.png', paintedPng(480, 360)),
    ],
  });
  add(6, '19:02', {
    ...report,
    message: 'My own list of blood pressures',
    files: [files.add('pressures.csv', new TextEncoder().encode(readings))],
  });
  add(8, '07:55', { ...report, message: 'I slept badly and had a headache this morning.' });
  // scannedPdf reads its picture from disk, so seeding fails if that picture can't be read.
  add(9, '16:30', {
    ...report,
    message: 'From the heart specialist',
    files: [files.add('heart letter.pdf', scannedPdf())],
  });
  // Goes back in steps of 30 days, from 40 days ago to 430. The value grows with the age of the
  // report, 6.1 % for month 1 and 7.4 % for month 14, so read forward in time it falls. The author
  // after the spread replaces anna.
  for (let month = 1; month <= 14; month += 1) {
    const name = `laboratory ${format(subMonths(today, month), 'yyyy-MM')}.pdf`;
    add(10 + 30 * month, '12:00', {
      ...report,
      author: 'marco',
      message: 'Results of the laboratory',
      files: [
        files.add(name, plainPdf(['Rosewood Health Centre', '', `HbA1c: ${(6 + month / 10).toFixed(1)} %`])),
      ],
    });
  }
}
