import { useEffect, useEffectEvent, useRef } from 'react';
import { logFailure } from '@/utils/logging';
import { showMessageDialog } from '@/utils/opening';
import { useController, useLocalizations } from '../domain/use_controller';
import { LoadingFailure } from '../ui/loading_failure';
import { LoadingIndicator } from '../ui/loading_indicator';
import { MessageType } from '../ui/message_type';
import { DrawingGuard } from './drawing_guard';
import { rootNavigator } from './navigator';
import { CoveredContext, RouteContext } from './route_context';
import type { RouteEntry } from './route_entry';
import { ignoreSecondTouches } from './second_touch';
import { useFocus } from './use_focus';

const still = { in: '', out: '' };

/** How an entry comes and leaves; `content` moves what lies on its ground. */
const transitions = {
  page: {
    in: 'animate-[page-in_200ms_ease-out]',
    out: 'animate-[page-out_150ms_ease-in_forwards]',
    content: still,
  },
  fade: {
    in: 'animate-[fade-in_150ms_ease-in]',
    out: 'animate-[fade-out_120ms_ease-in_forwards]',
    content: still,
  },
  panel: {
    in: 'animate-[fade-in_250ms_linear]',
    out: 'animate-[fade-out_150ms_ease-in_forwards]',
    content: {
      in: '*:animate-[panel-in_250ms_ease-out]',
      out: '*:animate-[panel-out_150ms_ease-in_forwards]',
    },
  },
  drawer: {
    in: 'animate-[fade-in_250ms_ease-in]',
    out: 'animate-[fade-out_150ms_ease-in_forwards]',
    content: {
      in: '*:animate-[drawer-in_250ms_ease-out]',
      out: '*:animate-[drawer-out_150ms_ease-in_forwards]',
    },
  },
  menu: {
    in: 'animate-[fade-in_200ms_linear]',
    out: 'animate-[fade-out_150ms_ease-in_forwards]',
    content: {
      in: '*:animate-[menu-in_200ms_ease-out]',
      out: '*:animate-[menu-out_150ms_ease-in_forwards]',
    },
  },
};
// Longer than any entrance, so that no gap shows between two screens.
const hiddenAfterEntrance = 'invisible [transition:visibility_0s_300ms]';
const leavingUnseen = 'animate-[stay_300ms]';

/** Draws the stack: what lies below stays alive, but can neither be reached nor scrolled. */
export function NavigatorView() {
  const { entries, leaving } = useController(rootNavigator);
  useEffect(ignoreSecondTouches, []);
  useEffect(() => {
    const onKeyDown = ({ key, isComposing, defaultPrevented }: KeyboardEvent) => {
      if (key !== 'Escape' || isComposing || defaultPrevented) return;
      if (rootNavigator.entries.at(-1)?.dialog) rootNavigator.handleBack();
    };
    document.addEventListener('keydown', onKeyDown);
    return () => document.removeEventListener('keydown', onKeyDown);
  }, []);
  const topPage = entries.findLast((entry) => !entry.dialog);
  const shown = [...entries, ...leaving].sort((a, b) => a.id - b.id);
  return shown.map((entry) => (
    <RouteView
      key={entry.id}
      entry={entry}
      isTop={entry === entries.at(-1)}
      isCovered={topPage !== undefined && entry.id < topPage.id}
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
  const { content } = transitionOf(entry);
  useFocus(frame, entry, isTop);

  return (
    <RouteContext value={entry}>
      <div
        ref={frame}
        className={`fixed inset-0 outline-none ${dialog ? '' : 'bg-white'} ${motionOf(entry, isCovered)}`}
        role={dialog && 'dialog'}
        inert={!isTop}
        tabIndex={-1}
        data-testid="route"
        onAnimationEnd={(event) => {
          if (entry.isClosing && event.target === frame.current) rootNavigator.forget(entry);
        }}
      >
        {dialog && <Barrier entry={entry} />}
        <div className={`contents ${entry.isClosing ? content.out : content.in}`}>
          <CoveredContext value={isCovered}>
            {dialog ? <DialogView entry={entry} /> : <PageView entry={entry} />}
          </CoveredContext>
        </div>
      </div>
    </RouteContext>
  );
}

const transitionOf = ({ dialog, transition }: RouteEntry) =>
  transitions[dialog?.transition ?? transition ?? (dialog ? 'fade' : 'page')];

function motionOf(entry: RouteEntry, isCovered: boolean) {
  if (entry.isClosing) return `pointer-events-none ${isCovered ? leavingUnseen : transitionOf(entry).out}`;
  if (isCovered) return hiddenAfterEntrance;
  // The first screen takes over the picture that the page shows already.
  return entry.id === 1 ? '' : transitionOf(entry).in;
}

function Barrier({ entry }: { entry: RouteEntry }) {
  const { barrier = 'bg-black/50', isDismissible = true } = entry.dialog!;
  return (
    // biome-ignore lint/a11y: Escape and the system's back do the same.
    <div className={`absolute inset-0 ${barrier}`} onClick={() => isDismissible && entry.close()} />
  );
}

function DialogView({ entry }: { entry: RouteEntry }) {
  return (
    <DrawingGuard otherwise={() => <FailedDialog entry={entry} />}>
      <DialogContent entry={entry} />
    </DrawingGuard>
  );
}

/** A component of its own, so that the guard stands around what fails while the dialog is built, too. */
const DialogContent = ({ entry }: { entry: RouteEntry }) => entry.dialog!.build(entry);

/** Leaves what lies below to be used, and says that this didn't work. */
function FailedDialog({ entry }: { entry: RouteEntry }) {
  const texts = useLocalizations();
  const tell = useEffectEvent(() => {
    if (entry.isClosing) return;
    entry.close();
    showMessageDialog(texts.text('homeScreen.genericErrorMsg'), MessageType.error).catch(logFailure);
  });
  useEffect(() => tell(), []);
  return null;
}

interface PageViewProps {
  entry: RouteEntry;
  /** Loads anew what can't be drawn. Without it, the screen is only drawn again. */
  onRetry?: () => void;
}

/** The screen of an entry, once it is there. */
export function PageView({ entry, onRetry }: PageViewProps) {
  if (entry.page) {
    return (
      <DrawingGuard otherwise={(draw) => <LoadingFailure onRetry={onRetry ?? draw} />}>
        <entry.page.Screen />
      </DrawingGuard>
    );
  }
  if (entry.failure) return <LoadingFailure onRetry={entry.failure.retry} />;
  return <LoadingIndicator className="animate-[fade-in_200ms_300ms_both]" />;
}
