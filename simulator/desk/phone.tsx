/*
 * Draws one simulated phone: a status bar, the application's page in a frame, and a navigation
 * bar, scaled to the room it is given. The phone object decides what exists, and this component
 * turns its state into frames and layers: the page lowest, then the home screen or settings, the
 * notification shade and last a prompt. Presses go back as calls on the phone. Only whether the
 * shade is open is kept here.
 */
import { useState } from 'react';
import { useController } from '@/core/domain/use_controller';
import { screenSizes } from '../phone/screen_sizes';
import type { SimulatedPhone } from '../phone/simulated_phone';
import type { Desk } from './desk';
import { HomeScreen, NotificationCards } from './home.screen';
import { Icon } from './icon';
import { PhonePrompt } from './phone_prompt';
import { PhoneSettings } from './phone_settings';

/**
 * Width of the border before scaling. It lies on both sides, hence the 2 * bezel in each sum.
 */
const bezel = 6;

/** A phone with its bars around the application's page, as small as the window needs it. */
export function Phone({
  desk,
  phone,
  room,
}: {
  desk: Desk;
  phone: SimulatedPhone;
  room: { width: number; height: number };
}) {
  useController(phone);
  // Stays true when the last notification goes. Nothing is drawn then, but the next one to arrive
  // shows the shade again.
  const [isShadeOpen, setShadeOpen] = useState(false);
  const size = screenSizes[phone.size];
  // A lock set by the application wins over how the phone is held: locked to portrait, a turned
  // phone still has an upright screen.
  const isWide = phone.lockedOrientation ? phone.lockedOrientation === 'landscape' : phone.isTurned;
  const [width, height] = isWide ? [size.height, size.width] : [size.width, size.height];
  // The tighter direction decides, and 1 keeps the phone from growing. A screen of 400 by 800
  // measures 412 by 812 with its border; in a room of 600 by 406 the height gives 0.5 and the
  // width 1.46, so it is drawn at half size.
  const scale = Math.min(1, room.width / (width + 2 * bezel), room.height / (height + 2 * bezel));

  // A transform does not change the space an element takes, so the outer section is given the
  // scaled size and the inner box the full one. The frames are keyed by their run: a new number
  // makes React throw the old frame away and load the page afresh, and null removes it. The home
  // screen and the settings do not unmount the page, which goes on running behind them.
  return (
    <section
      aria-label={`The ${phone.name}'s phone`}
      className="shrink-0"
      style={{ width: (width + 2 * bezel) * scale, height: (height + 2 * bezel) * scale }}
      onPointerDown={() => desk.select(phone)}
    >
      <div
        className={`flex origin-top-left flex-col overflow-hidden rounded-[28px] bg-white shadow-xl ${phone.isRinging ? 'animate-pulse border-green-600' : 'border-slate-900'}`}
        style={{
          width: width + 2 * bezel,
          height: height + 2 * bezel,
          borderWidth: bezel,
          transform: `scale(${scale})`,
        }}
      >
        <StatusBar phone={phone} onClick={() => setShadeOpen(!isShadeOpen)} />
        <div className="relative grow overflow-hidden bg-white">
          {phone.run !== null && (
            <iframe
              key={phone.run}
              name={phone.name}
              title={`The application on the ${phone.name}'s phone`}
              className="size-full"
              src={desk.addressOf(phone)}
              allow="camera; microphone; autoplay; fullscreen; clipboard-write; display-capture"
            />
          )}
          {phone.serviceRun !== null && (
            <iframe
              key={`service ${phone.serviceRun}`}
              name={`${phone.name}'s background service`}
              title="The background service"
              className="hidden"
              src={desk.addressOf(phone, 'simulated_passive.html')}
            />
          )}
          {/* One after the other: the end of a call must not overtake its beginning. */}
          {phone.backgroundEvents.slice(0, 1).map(({ number }) => (
            <iframe
              key={number}
              title="An event in the background"
              className="hidden"
              src={desk.addressOf(phone, `simulated_push.html?number=${number}`)}
            />
          ))}
          {phone.place === 'home' && <HomeScreen phone={phone} />}
          {phone.place === 'settings' && <PhoneSettings phone={phone} />}
          {isShadeOpen && phone.notifications.length > 0 && (
            <div
              className="absolute inset-x-0 top-0 bg-slate-900/80 p-2"
              onPointerUp={() => setShadeOpen(false)}
            >
              <NotificationCards phone={phone} />
            </div>
          )}
          {phone.prompt && <PhonePrompt phone={phone} prompt={phone.prompt} />}
        </div>
        <NavigationBar phone={phone} />
      </div>
    </section>
  );
}

function StatusBar({ phone, onClick }: { phone: SimulatedPhone; onClick(): void }) {
  const { network, isBluetoothOn, battery } = phone.surroundings;
  // Takes the front of the list as the newest; it is undefined when there are no notifications.
  const [newest] = phone.notifications;
  // Only 'none' and 'mobile' have icons of their own; cable, VPN and the other kinds share the one
  // for Wi-Fi.
  const networkIcon = network === 'none' ? 'wifi-off' : network === 'mobile' ? 'signal' : 'wifi';
  return (
    <button
      type="button"
      aria-label="Notifications"
      className="flex h-6 shrink-0 items-center gap-1.5 px-4 text-[11px] text-slate-700"
      onClick={onClick}
    >
      <span className="font-semibold capitalize">{phone.name}</span>
      {phone.isRinging && (
        <Icon name="phone-call" className="animate-bounce text-green-600" label="It rings" />
      )}
      {newest && (
        <span className="flex min-w-0 items-center gap-1">
          <Icon name="bell" />
          <span className="truncate">{newest.body ?? newest.title}</span>
        </span>
      )}
      <span className="ml-auto flex shrink-0 items-center gap-1">
        {phone.camera !== 'off' && <Icon name="camera" label="The camera is on" />}
        {phone.camera === 'lit' && <Icon name="flashlight" label="Its lamp is lit" />}
        {phone.isKeptOn && <Icon name="sun" label="The screen is kept on" />}
        {isBluetoothOn && <Icon name="bluetooth" />}
        <Icon name={networkIcon} />
        {battery.level} %
        <Icon name="battery-medium" />
      </span>
    </button>
  );
}

/**
 * Passes each press on and decides nothing itself. The Home button makes the same call that the
 * push section uses to send the application to the background.
 */
function NavigationBar({ phone }: { phone: SimulatedPhone }) {
  return (
    <nav className="flex h-9 shrink-0 items-center justify-around bg-white text-slate-500">
      <button
        type="button"
        aria-label="Back"
        className="flex h-full w-20 items-center justify-center hover:text-slate-900"
        onClick={() => phone.pressBack()}
      >
        <svg viewBox="0 0 16 16" className="size-4 fill-current" aria-hidden="true">
          <path d="M13 2v12L2 8z" />
        </svg>
      </button>
      <button
        type="button"
        aria-label="Home"
        className="flex h-full w-20 items-center justify-center hover:text-slate-900"
        onClick={() => phone.pressHome()}
      >
        <span className="size-3.5 rounded-full border-[3px] border-current" />
      </button>
    </nav>
  );
}
