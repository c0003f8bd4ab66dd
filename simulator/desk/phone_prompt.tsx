/*
 * Covers the application with a question from the phone, either about a permission or for a
 * fingerprint. Both kinds are answered through answerPrompt, with true for consent or the right
 * finger and false otherwise. The dialog has no state and does not close itself: it is drawn for
 * as long as the phone has a prompt.
 */
import type { Prompt, SimulatedPhone } from '../phone/simulated_phone';
import { Icon } from './icon';

/**
 * Each text completes the question "Allow … to …?". The keys must match the names of the
 * permissions; as they are typed as plain strings, the compiler does not notice one that is
 * absent, and the question would then have a gap.
 */
const uses: Record<string, string> = {
  bluetooth: 'find and connect to nearby devices',
  location: "use this phone's location",
  locationAlways: "use this phone's location all the time",
  ignoreBatteryOptimizations: 'always run in the background',
  camera: 'take pictures and record video',
  microphone: 'record audio',
  notifications: 'send you notifications',
  storage: 'read photos and files on this phone',
};

/** The phone's own dialogs, over the application. */
export function PhonePrompt({ phone, prompt }: { phone: SimulatedPhone; prompt: Prompt }) {
  // The dark layer has no handler, so a press beside the dialog answers nothing.
  return (
    <div className="absolute inset-0 flex items-end bg-black/40 p-3">
      <div
        role="dialog"
        aria-modal="true"
        className="flex w-full flex-col gap-3 rounded-3xl bg-white p-5 text-center text-[15px] text-slate-900"
      >
        {prompt.kind === 'permission' ? (
          <>
            <p>
              Allow <b>Kelvora</b> to {uses[prompt.permission]}?
            </p>
            <Answer label="Allow" onClick={() => phone.answerPrompt(true)} />
            <Answer label="Don't allow" onClick={() => phone.answerPrompt(false)} />
          </>
        ) : (
          <>
            <p>{prompt.reason}</p>
            <button
              type="button"
              aria-label="Touch with the right finger"
              className="self-center rounded-full bg-sky-100 p-4 text-sky-700 hover:bg-sky-200"
              onClick={() => phone.answerPrompt(true)}
            >
              <Icon name="fingerprint-pattern" size="size-10" />
            </button>
            <Answer label="Use a wrong finger" onClick={() => phone.answerPrompt(false)} />
          </>
        )}
      </div>
    </div>
  );
}

function Answer({ label, onClick }: { label: string; onClick(): void }) {
  return (
    <button type="button" className="rounded-xl bg-sky-100 py-2.5 hover:bg-sky-200" onClick={onClick}>
      {label}
    </button>
  );
}
