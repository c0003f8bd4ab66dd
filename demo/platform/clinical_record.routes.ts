import {
  type AllergyKind,
  allergens,
  allergyKinds,
  type Coded,
  type DiseaseEntry,
  diseaseEntries,
  reactionData,
} from '../data/clinical_catalogue';
import { personInView } from './access';
import { Refusal } from './refusal';
import { signedIn } from './route';
import { day, digits, flag, like, oneOf, optional, type Shape, text } from './shapes';

function recordedBy(profile: string) {
  if (profile !== 'FCT') throw new Refusal(403, `the profile "${profile}" adds nothing to the record`);
}

const past: Shape<string> = (value) => {
  const date = day(value);
  // Somewhere it is tomorrow already.
  if (Date.parse(date) > Date.now() + 86_400_000) throw new Refusal(400, `${date} lies in the future`);
  return date;
};

/** The page that was asked for; with 0 items a page, everything. */
const pageOf = <T>(found: readonly T[], itemsPerPage: number, pageNumber: number) => {
  if (pageNumber < 1) throw new Refusal(400, 'pages are counted from 1');
  return itemsPerPage === 0 ? found : found.slice((pageNumber - 1) * itemsPerPage, pageNumber * itemsPerPage);
};

const holds = (name: string, query: string) => name.toLowerCase().includes(query.toLowerCase());

const codeIn =
  (entries: readonly Coded[], what: string): Shape<Coded> =>
  (value) => {
    const found = entries.find(({ code }) => code === value);
    if (!found) throw new Refusal(400, `the catalogue has no ${what} "${value}"`);
    return found;
  };

const kind: Shape<AllergyKind> = oneOf('FOOD', 'MEDICINE', 'OTHER');

const allergies = [
  signedIn('GET', '/rest/WsDataManager/Allergies', { username: text }, (call) => {
    const { username } = personInView(call, call.fields.username);
    return call.data.clinicalRecord.allergies
      .filter((each) => each.username === username)
      .map(({ id, ...allergy }) => ({
        id,
        origin: { code: '1', designation: 'Reported by a professional' },
        status: { code: '1', designation: 'Active' },
        type: allergyKinds[allergy.kind],
        reactionCategory: allergy.category,
        adverseReaction: allergy.reaction,
        reactionSeverity: allergy.severity,
        allergenDesignation: allergy.allergen.designation,
        allergenCode: allergy.allergen.code,
        registerDate: allergy.registered,
        lastReactionDate: allergy.lastReaction,
        notes: null,
      }));
  }),
  signedIn(
    'GET',
    '/rest/WsDataManager/Allergy/Search',
    { query: text, type: kind, itemsPerPage: digits, pageNumber: digits },
    ({ fields: { query, type, itemsPerPage, pageNumber } }) => {
      const found = allergens[type].filter(({ designation }) => holds(designation, query));
      return pageOf(found, itemsPerPage, pageNumber);
    },
  ),
  signedIn('GET', '/rest/WsDataManager/Allergy/Reactions', {}, () => reactionData),
  signedIn(
    'POST',
    '/rest/WsDataManager/Allergies',
    {
      username: text,
      code: text,
      type: kind,
      reaction: codeIn(reactionData.reactions, 'reaction'),
      reactionCategory: codeIn(reactionData.categories, 'category'),
      reactionSeverity: codeIn(reactionData.severities, 'severity'),
      lastReaction: past,
    },
    (call) => {
      recordedBy(call.profile);
      const { code, type, reaction, reactionCategory, reactionSeverity, lastReaction } = call.fields;
      const { username } = personInView(call, call.fields.username);
      const allergen = codeIn(allergens[type], 'allergen of this type')(code);
      call.data.clinicalRecord.addAllergy({
        ...{ username, kind: type, allergen, reaction, lastReaction },
        category: reactionCategory,
        severity: reactionSeverity,
      });
    },
  ),
];

const entry = ({ code, description, parentCode }: DiseaseEntry) => ({ code, description, parentCode });

const diseases = [
  signedIn('GET', '/rest/WsDataManager/Diseases', { username: text }, (call) => {
    const { username } = personInView(call, call.fields.username);
    return call.data.clinicalRecord.diseases
      .filter((each) => each.username === username)
      .map(({ id, code, chronic, startDate, registered }) => ({
        ...{ id, chronic, startDate },
        classification: entry(diseaseEntries.find((each) => each.code === code)!),
        classificationCode: code,
        registerDate: registered,
      }));
  }),
  signedIn('GET', '/rest/WsDataManager/Disease/Chapter', { code: text }, ({ fields: { code } }) =>
    diseaseEntries.filter(({ parentCode }) => parentCode === (code || null)).map(entry),
  ),
  signedIn(
    'GET',
    '/rest/WsDataManager/Disease/Search',
    { query: like(/.{4}/, 'at least four characters'), itemsPerPage: digits, pageNumber: digits },
    ({ fields: { query, itemsPerPage, pageNumber } }) => {
      const found = diseaseEntries.filter(({ isLast, description }) => isLast && holds(description, query));
      return pageOf(found, itemsPerPage, pageNumber).map(entry);
    },
  ),
  signedIn(
    'POST',
    '/rest/WsDataManager/Diseases',
    { username: text, disease: text, startDate: past, chronic: flag },
    (call) => {
      recordedBy(call.profile);
      const { disease, startDate, chronic } = call.fields;
      if (!diseaseEntries.some(({ code, isLast }) => isLast && code === disease)) {
        throw new Refusal(400, `the catalogue has no disease "${disease}"`);
      }
      const { username } = personInView(call, call.fields.username);
      call.data.clinicalRecord.addDisease({ username, code: disease, startDate, chronic });
    },
  ),
];

const medications = [
  signedIn(
    'GET',
    '/rest/Mobile/Mhr/Medication',
    {
      username: text,
      showHistory: optional(oneOf('true')),
      itemsPerPage: optional(digits),
      pageNumber: optional(digits),
    },
    (call) => {
      const { showHistory, itemsPerPage, pageNumber } = call.fields;
      if ([itemsPerPage, pageNumber].some((each) => (each === undefined) !== (showHistory === undefined))) {
        throw new Refusal(400, 'only the history has pages');
      }
      const { username } = personInView(call, call.fields.username);
      const today = new Date().toISOString();
      return pageOf(
        call.data.clinicalRecord.medications
          .filter((each) => each.username === username)
          .filter(({ endDate }) => showHistory || endDate === null || endDate >= today.slice(0, 10))
          .map(({ username: _, ...medication }) => medication),
        itemsPerPage ?? 0,
        pageNumber ?? 1,
      );
    },
  ),
];

export const clinicalRecordRoutes = [...allergies, ...diseases, ...medications];
