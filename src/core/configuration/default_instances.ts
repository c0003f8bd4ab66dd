/**
 * The deployments that a phone offers before it has ever reached the remote configuration. They belong to the
 * build: an operator puts in the own ones.
 */
const names = [
  'Rosewood',
  'Alderbrook',
  'Birchfield',
  'Cedar Hill',
  'Elmstead',
  'Fernbank',
  'Hazelmere',
  'Juniper',
  'Larkspur',
  'Maplewood',
  'Oakhurst',
  'Willowbrook',
  'qa Rosewood',
];

export const defaultInstances = names.map((name) => ({
  name,
  url: `https://care.kelvora.example/${name.toLowerCase().replaceAll(' ', '-')}`,
}));
