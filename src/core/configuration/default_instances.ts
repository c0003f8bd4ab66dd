/**
 * What a phone offers before it has ever reached the remote configuration, in a build that names no server instances
 * of its own.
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
