import type { ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { SupportedLanguages } from '@/core/localization/supported_languages';
import { translator } from '@/core/localization/translator';
import { rootNavigator } from '@/core/navigation/navigator';
import { NavigatorView } from '@/core/navigation/navigator_view';
import { installPlatform } from '@/platform/platform';
import { testPlatform } from '@/platform/testing/test_platform';
import { type Group, loadGroup } from './group';

interface Wanted {
  group: string;
  language: string;
  /** The dialog that is open from the start. */
  dialog: string | null;
}

/** The components stand in a real screen, so that dialogs open, close and go back as in the application. */
export async function showGroup(wanted: Wanted) {
  installPlatform(testPlatform());
  document.documentElement.lang = wanted.language;
  await translator.init(SupportedLanguages.stringToLocale(wanted.language));
  const group = await loadGroup(wanted.group);
  const show = (content: ReactNode) => ({ Screen: () => content });
  rootNavigator.start(
    async (name, args) =>
      show(name === '/splash_screen' ? <Specimens {...group} /> : <OpenedScreen name={name} args={args} />),
    '/splash_screen',
  );
  createRoot(document.getElementById('root')!).render(<NavigatorView />);
  if (wanted.dialog) group.dialogs?.[wanted.dialog]();
}

function Specimens({ specimens = {}, dialogs = {} }: Group) {
  return (
    <main className="flex h-full flex-col gap-20 overflow-y-auto p-8">
      {Object.entries(specimens).map(([title, specimen]) => (
        <section key={title}>
          <h2 className="pb-4 text-12 text-dark-blue/75">{title}</h2>
          {specimen}
        </section>
      ))}
      {Object.entries(dialogs).map(([title, open]) => (
        <button
          key={title}
          type="button"
          className="min-h-40 border border-dark-blue px-8 text-14"
          onClick={open}
        >
          {title}
        </button>
      ))}
    </main>
  );
}

/** Stands for a screen of the application that a component has opened. */
function OpenedScreen({ name, args }: { name: string; args: unknown }) {
  return (
    <main className="grid h-full content-center gap-8 p-20 text-center">
      <h1 className="font-bold">{name}</h1>
      <p>{String(Object.values(args ?? {}))}</p>
    </main>
  );
}
