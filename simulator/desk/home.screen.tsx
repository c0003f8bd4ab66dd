import type { SimulatedPhone } from '../phone/simulated_phone';
import { Icon } from './icon';

/** What the phone shows while the application is not in front. */
export function HomeScreen({ phone }: { phone: SimulatedPhone }) {
  return (
    <div className="absolute inset-0 flex flex-col gap-2 bg-linear-to-b from-slate-700 to-slate-500 p-3 text-white">
      <NotificationCards phone={phone} />
      <div className="mt-auto mb-8 flex flex-col items-center gap-1 self-center text-xs">
        <button
          type="button"
          aria-label="Open Kelvora"
          className="flex size-14 items-center justify-center rounded-2xl bg-white text-sky-700 shadow-lg hover:bg-sky-50"
          onClick={() => phone.open()}
        >
          <Icon name="heart-pulse" size="size-8" />
        </button>
        Kelvora
        <span className="text-white/70">{phone.run === null ? 'closed' : 'in the background'}</span>
      </div>
    </div>
  );
}

/** Notifications to tap or to swipe away. */
export function NotificationCards({ phone }: { phone: SimulatedPhone }) {
  return phone.notifications.map(({ number, title, body, local }) => (
    <div key={number} className="flex rounded-xl bg-white text-left text-slate-900 shadow">
      <button
        type="button"
        className="min-w-0 grow p-2.5 text-left text-[13px]"
        onClick={() => phone.tapNotification(number)}
      >
        <span className="block font-semibold">{title}</span>
        <span className="block">{body}</span>
        {local && <span className="block text-[11px] text-slate-500">{local.channelName}</span>}
      </button>
      {!local?.isOngoing && (
        <button
          type="button"
          aria-label="Swipe away"
          className="px-2.5 text-slate-400 hover:text-slate-900"
          onClick={() => phone.swipeNotification(number)}
        >
          <Icon name="x" />
        </button>
      )}
    </div>
  ));
}
