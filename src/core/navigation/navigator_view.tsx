import { useEffect, useRef } from 'react';
import { useController, useLocalizations } from '../domain/use_controller';
import { AppButtonWidget } from '../ui/app_button.widget';
import { LoadingIndicator } from '../ui/loading_indicator';
import { rootNavigator } from './navigator';
import { RouteContext } from './route_context';
import type { RouteEntry } from './route_entry';

const transitions = {
  page: { in: 'animate-[page-in_200ms_ease-out]', out: 'animate-[page-out_150ms_ease-in_forwards]' },
  fade: { in: 'animate-[fade-in_150ms_ease-in]', out: 'animate-[fade-out_120ms_ease-in_forwards]' },
  panel: { in: 'animate-[panel-in_250ms_ease-in]', out: 'animate-[fade-out_120ms_ease-in_forwards]' },
  drawer: { in: 'animate-[drawer-in_250ms_ease-out]', out: 'animate-[fade-out_150ms_ease-in_forwards]' },
};

/** Draws the stack: what lies below stays alive, but can neither be reached nor scrolled. */
export function NavigatorView() {
  const { entries, leaving } = useController(rootNavigator);
  useEffect(() => {
    const onKeyDown = ({ key }: KeyboardEvent) => {
      if (key === 'Escape' && rootNavigator.entries.at(-1)?.dialog) rootNavigator.handleBack();
    };
    document.addEventListener('keydown', onKeyDown);
    return () => document.removeEventListener('keydown', onKeyDown);
  }, []);
  const lowestSeen = entries.findLastIndex((entry) => !entry.dialog && entry.page);
  const shown = [...entries, ...leaving].sort((a, b) => a.id - b.id);
  return shown.map((entry) => (
    <RouteView
      key={entry.id}
      entry={entry}
      isTop={entry === entries.at(-1)}
      isCovered={entries.indexOf(entry) < lowestSeen && !entry.isClosing}
    />
  ));
}

interface RouteViewProps {
  entry: RouteEntry;
  isTop: boolean;
  isCovered: boolean;
}

function RouteView({ entry, isTop, isCovered }: RouteViewProps) {
  const frame = useRef<HTMLDivElement>(null);
  const { dialog } = entry;
  const transition = transitions[dialog ? (dialog.transition ?? 'fade') : 'page'];
  // The first screen takes over the picture that the page shows already.
  const entrance = entry.id === 1 ? '' : transition.in;

  // The focus goes into what opens, and back to where it was when that closes.
  useEffect(() => {
    if (!isTop || frame.current?.contains(document.activeElement)) return;
    const target = entry.lastFocus instanceof HTMLElement ? entry.lastFocus : frame.current;
    target?.focus({ preventScroll: true });
  }, [isTop, entry]);

  return (
    <RouteContext value={entry}>
      <div
        ref={frame}
        className={`fixed inset-0 outline-none ${isCovered ? 'invisible' : ''} ${dialog ? '' : 'bg-white'} ${entry.isClosing ? `pointer-events-none ${transition.out}` : entrance}`}
        inert={!isTop}
        tabIndex={-1}
        onAnimationEnd={(event) => {
          if (entry.isClosing && event.target === frame.current) rootNavigator.forget(entry);
        }}
      >
        {dialog ? <DialogView entry={entry} /> : <PageView entry={entry} />}
      </div>
    </RouteContext>
  );
}

function DialogView({ entry }: { entry: RouteEntry }) {
  const { barrier = 'bg-black/50', isDismissible = true, build } = entry.dialog!;
  return (
    <>
      {/* biome-ignore lint/a11y: Escape and the system's back do the same. */}
      <div className={`absolute inset-0 ${barrier}`} onClick={() => isDismissible && entry.close()} />
      <div role="dialog" aria-modal="true" className="contents">
        {build(entry)}
      </div>
    </>
  );
}

function PageView({ entry }: { entry: RouteEntry }) {
  if (entry.page) return <entry.page.Screen />;
  if (entry.failure) return <LoadingFailure retry={entry.failure.retry} />;
  return <LoadingIndicator />;
}

function LoadingFailure({ retry }: { retry: () => void }) {
  const texts = useLocalizations();
  return (
    <div className="grid h-full content-center gap-20 px-20 text-center">
      <p>{texts.text('homeScreen.genericErrorMsg')}</p>
      <AppButtonWidget text={texts.text('homeScreen.retry')} onTap={retry} />
    </div>
  );
}
