import type { Surroundings } from '../phone/surroundings';

/** How the desk is when it opens. */
export interface Preset {
  phones: number;
  /** Whether the application starts by itself; otherwise the phones show their home screen. */
  isStarted: boolean;
  /** A link that starts the application: the name or the address of a server instance selects it. */
  link: string | null;
  surroundings: Partial<Surroundings>;
}

/**
 * Reads the desk's address, such as
 * `simulator.html?phones=2&instance=Rosewood&languages=pt-PT,en&version=2.0.0&flavor=prod&android=12&start=no`.
 */
export function presetOf(search: string): Preset {
  const values = new URLSearchParams(search);
  const surroundings: Partial<Surroundings> = {};
  const languages = values.get('languages');
  const version = values.get('version');
  const flavor = values.get('flavor');
  const androidRelease = values.get('android');
  if (languages) surroundings.languages = languages.split(',');
  if (version) surroundings.version = version;
  if (flavor) surroundings.flavor = flavor;
  if (androidRelease) surroundings.androidRelease = androidRelease;
  return {
    phones: Number(values.get('phones') ?? 1),
    isStarted: values.get('start') !== 'no',
    link: values.get('instance'),
    surroundings,
  };
}
