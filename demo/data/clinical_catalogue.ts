/** A code with what it stands for. */
export interface Coded {
  code: string;
  designation: string;
}

/**
 * Takes the designation as the key, which keeps the lists below readable, and turns each pair
 * round: Egg: '102263004' becomes { code: '102263004', designation: 'Egg' }. A designation can
 * therefore stand only once in a list.
 */
const coded = (entries: Record<string, string>): Coded[] =>
  Object.entries(entries).map(([designation, code]) => ({ code, designation }));

export type AllergyKind = 'FOOD' | 'MEDICINE' | 'OTHER';

/** How a recorded allergy says its kind. */
export const allergyKinds: Record<AllergyKind, Coded> = {
  MEDICINE: { code: 'a', designation: 'Medicine' },
  FOOD: { code: 'b', designation: 'Food' },
  OTHER: { code: 'c', designation: 'Other' },
};

/**
 * Has the same keys as allergyKinds, so a kind picks its list directly, and the Record type
 * demands a list for every kind. The seeded allergies look entries up by their exact designation,
 * so renaming one that they use makes the seeding throw.
 */
export const allergens: Record<AllergyKind, readonly Coded[]> = {
  FOOD: coded({
    Almond: '227513003',
    'Brazil nut': '256352002',
    Celery: '256358003',
    'Cow’s milk': '3718001',
    Egg: '102263004',
    Mustard: '227421003',
    Peanut: '256349002',
    Sesame: '256355000',
    Shellfish: '735029006',
    Soya: '735047000',
    Strawberry: '227446002',
    'Wheat flour': '256265005',
  }),
  MEDICINE: coded({
    'Acetylsalicylic acid': '387458008',
    Amoxicillin: '372687004',
    Codeine: '387494007',
    Ibuprofen: '387207008',
    'Iodinated contrast medium': '426722004',
    Penicillin: '764146007',
    Sulfonamide: '387406002',
  }),
  OTHER: coded({
    'Animal dander': '264287008',
    'Bee venom': '288328004',
    'Birch pollen': '256277009',
    'Grass pollen': '256305007',
    'House dust mite': '260147004',
    Latex: '111088007',
    Nickel: '33396006',
  }),
};

/**
 * The seeded allergies pick one entry from each of these three lists by designation, so a change
 * of wording must be made there too.
 */
export const reactionData = {
  reactions: coded({
    Anaphylaxis: '39579001',
    Diarrhoea: '62315008',
    Eczema: '43116000',
    'Itching of the skin': '418363000',
    'Itchy eyes': '74776002',
    Nausea: '422587007',
    'Shortness of breath': '267036007',
    Sneezing: '76067001',
    'Swelling of the face': '278528006',
    Urticaria: '126485001',
    Vomiting: '422400008',
  }),
  categories: coded({
    'Skin and mucous membranes': '106076001',
    'Breathing and airways': '106048009',
    'Stomach and bowels': '386618008',
    'Whole body': '255290009',
  }),
  severities: coded({ Severe: '24484000', Mild: '255604002' }),
};

/**
 * A node of the disease tree; its code is the key under which its parent holds it. Leaving out
 * `below` is what marks a leaf: an empty object there would still count as having something below.
 */
interface Entry {
  description: string;
  below?: Record<string, Entry>;
}

const leaf = (description: string): Entry => ({ description });
/**
 * Makes a whole level of leaves: { E03: 'Hypothyroidism' } becomes { E03: { description:
 * 'Hypothyroidism' } }, which fits as the `below` of a group or chapter.
 */
const leaves = (entries: Record<string, string>) =>
  Object.fromEntries(Object.entries(entries).map(([code, description]) => [code, leaf(description)]));

/** Chapters, groups and diseases. */
const diseases: Record<string, Entry> = {
  '04': {
    description: 'Chapter IV: Hormones, nutrition and metabolism',
    below: {
      'E00-E07': {
        description: 'Thyroid gland',
        below: leaves({ E03: 'Hypothyroidism', E05: 'Hyperthyroidism' }),
      },
      'E10-E14': {
        description: 'Diabetes mellitus',
        below: {
          E10: leaf('Type 1 diabetes mellitus'),
          E11: {
            description: 'Type 2 diabetes mellitus',
            below: leaves({
              'E11.4': 'Type 2 diabetes mellitus with nerve damage',
              'E11.9': 'Type 2 diabetes mellitus without complications',
            }),
          },
        },
      },
      E78: leaf('High cholesterol'),
    },
  },
  '09': {
    description: 'Chapter IX: Heart and blood vessels',
    below: {
      'I10-I15': {
        description: 'High blood pressure',
        below: leaves({ I10: 'Essential hypertension', I15: 'Secondary hypertension' }),
      },
      'I30-I52': {
        description: 'Other heart diseases',
        below: leaves({ I48: 'Atrial fibrillation', I50: 'Heart failure' }),
      },
    },
  },
  '10': {
    description: 'Chapter X: Airways and lungs',
    below: {
      'J00-J06': {
        description: 'Acute infections of the upper airways',
        below: leaves({ J00: 'Common cold', J02: 'Sore throat' }),
      },
      'J40-J47': {
        description: 'Chronic diseases of the lower airways',
        below: leaves({ J44: 'Chronic obstructive pulmonary disease', J45: 'Asthma' }),
      },
    },
  },
  '13': {
    description: 'Chapter XIII: Muscles and bones',
    below: leaves({ M17: 'Osteoarthritis of the knee', M54: 'Back pain', M81: 'Osteoporosis' }),
  },
};

/**
 * A node of the tree as a flat row; parentCode is enough to build the tree again.
 */
export interface DiseaseEntry {
  code: string;
  description: string;
  /**
   * Null for a chapter, which has nothing above it.
   */
  parentCode: string | null;
  /**
   * Depends on having nothing below, not on the depth: E78 stands directly under its chapter and
   * is last, while E11 lies deeper and is not.
   */
  isLast: boolean;
}

/**
 * Walks the tree depth first, so a parent always precedes what lies below it: E11 comes with
 * parent E10-E14, then E11.4 and E11.9 with parent E11. The empty object for a leaf ends the
 * recursion.
 */
const listed = (entries: Record<string, Entry>, parentCode: string | null): DiseaseEntry[] =>
  Object.entries(entries).flatMap(([code, { description, below }]) => [
    { code, description, parentCode, isLast: !below },
    ...listed(below ?? {}, code),
  ]);

/**
 * The chapters come out as 10, 13, 04, 09, because JavaScript lists integer-like keys first and a
 * leading zero makes a key an ordinary string. Sort by code where the order matters.
 */
export const diseaseEntries = listed(diseases, null);
