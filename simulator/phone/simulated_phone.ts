import { ChangeNotifier } from '@/core/domain/change_notifier';
import type { ServiceConfiguration } from '@/platform/background_service/background_service';
import type { LifecycleState } from '@/platform/lifecycle/lifecycle';
import type { Intent } from '@/platform/links/links';
import type { NotificationChannel, NotificationTap } from '@/platform/notifications/local_notifications';
import type { Permission, PermissionStatus } from '@/platform/permissions/permissions';
import type { PushMessage } from '@/platform/push/push_messaging';
import { TestWatch } from '@/platform/testing/test_watch';
import type { DeviceShelf } from '../devices/device_shelf';
import { HealthStores } from './health_stores';
import { NotificationShade, tapOf } from './notification_shade';
import { PhoneConnection } from './phone_connection';
import type {
  CameraState,
  Credentials,
  Hello,
  Launch,
  PassedOn,
  PhoneContext,
  PhoneEvents,
  PhoneServices,
  Welcome,
} from './protocol';
import { Radio } from './radio';
import type { ScreenSize } from './screen_sizes';
import { newPhone, newPushToken, type Surroundings } from './surroundings';

/** A dialog of the phone's own, which waits for its user. */
export type Prompt = { kind: 'permission'; permission: Permission } | { kind: 'biometrics'; reason: string };

interface OpenPrompt {
  prompt: Prompt;
  answer(isAccepted: boolean): void;
}

/** What the application has told the phone, for whoever watches it. */
export interface ApplicationEvent {
  time: Date;
  name: string;
  parameters: Record<string, string | number>;
}

const toTheBack: LifecycleState[] = ['inactive', 'hidden', 'paused'];
const toTheFront: LifecycleState[] = ['hidden', 'inactive', 'resumed'];
const noLaunch: Launch = {
  push: null,
  notificationTap: null,
  link: null,
  intent: null,
  files: [],
  credentials: null,
};

/** A phone on the desk. Everything that a person can do with it is a method here, for tests as for the panel. */
export class SimulatedPhone extends ChangeNotifier {
  surroundings: Surroundings;
  /** Rises with each start of the application; null while it is closed. */
  run: number | null = null;
  /** Another number for each start of the background service; null while it doesn't run. */
  serviceRun: number | null = null;
  /** What the screen shows. */
  place: 'application' | 'home' | 'settings' = 'home';
  isRinging = false;
  /** How the application holds its screen, however the phone lies. */
  lockedOrientation: 'portrait' | 'landscape' | null = null;
  isKeptOn = false;
  isTurned = false;
  size: ScreenSize = 'phone';
  /** What the camera sees. Without it the browser asks its user for a file in place of a photograph. */
  cameraPicture: File | null = null;
  camera: CameraState = 'off';
  channels: readonly NotificationChannel[] = [];
  events: readonly ApplicationEvent[] = [];
  openedUrls: readonly string[] = [];
  /** What a background context of the application is handling: push messages, and notifications swiped away. */
  backgroundEvents: readonly { number: number; push?: PushMessage; swiped?: NotificationTap }[] = [];

  /** What other applications on the phone have written down about its owner's health. */
  readonly health = new HealthStores();
  readonly watch = new TestWatch();

  private readonly shade = new NotificationShade();
  private readonly connections = new Set<PhoneConnection>();
  private service: ServiceConfiguration | null = null;
  private prompts: readonly OpenPrompt[] = [];
  private launch = noLaunch;
  private isEmptied = false;
  /** The application itself plays the ringtone: that ends with it. */
  private ringsItself = false;
  private depth = 1;
  private count = 0;

  constructor(
    readonly name: string,
    private readonly shelf: DeviceShelf,
    preset: Partial<Surroundings> = {},
  ) {
    super();
    this.surroundings = { ...newPhone(name), ...preset };
  }

  get notifications() {
    return this.shade.shown;
  }

  get prompt(): Prompt | null {
    return this.prompts[0]?.prompt ?? null;
  }

  /** Whether the application's own context has reached the phone. */
  get isConnected() {
    return [...this.connections].some(({ context }) => context === 'application');
  }

  // The surroundings

  change(values: Partial<Surroundings>) {
    this.surroundings = { ...this.surroundings, ...values };
    for (const connection of this.connections) {
      connection.send({ surroundings: this.surroundings });
      if (!this.isBluetoothUsable()) connection.radio.dropEverything();
    }
    this.notifyListeners();
  }

  setPermission(permission: Permission, status: Surroundings['permissions'][Permission]) {
    this.change({ permissions: { ...this.surroundings.permissions, [permission]: status } });
  }

  /** Between upright and on its side; the screen follows unless the application has locked it. */
  turn() {
    this.isTurned = !this.isTurned;
    this.notifyListeners();
  }

  setSize(size: ScreenSize) {
    this.size = size;
    this.notifyListeners();
  }

  showToCamera(picture: File | null) {
    this.cameraPicture = picture;
    this.notifyListeners();
  }

  // The application on the phone

  /** Taps the application's icon: it starts, or comes back to the front. */
  open() {
    if (this.run === null) this.start();
    else this.bringToFront();
  }

  pressHome() {
    if (this.place === 'application') this.move(toTheBack);
    this.show('home');
  }

  pressBack() {
    if (this.prompt) this.answerPrompt(false);
    else if (this.place === 'settings') this.open();
    else if (this.place === 'application' && this.depth > 1) this.tell('back', null);
    else this.pressHome();
  }

  /** Swipes the application off the list of open ones: it ends at once, but not its background service. */
  close() {
    this.endConnections('application');
    for (const { answer } of this.prompts) answer(false);
    this.run = null;
    if (this.ringsItself) this.isRinging = false;
    this.lockedOrientation = null;
    this.isKeptOn = false;
    this.camera = 'off';
    this.show('home');
  }

  restart() {
    this.close();
    this.open();
  }

  /** Switches the phone off and on again. */
  reboot() {
    this.close();
    this.endService();
    if (this.service?.startsOnBoot) this.startService();
  }

  /** As in the phone's settings: the application starts as if it had just been installed. */
  deleteAllData(launch: Partial<Launch> = {}) {
    this.endService();
    this.service = null;
    this.isEmptied = true;
    this.shade.shown = [];
    this.channels = [];
    this.renewPushToken();
    this.start(launch);
  }

  // What comes from outside

  /** Reaches the application that runs in front, otherwise its background context and the phone's notifications. */
  sendPush(push: PushMessage) {
    if (this.place === 'application' && this.isConnected) this.tell('push', push);
    else {
      this.handleInBackground({ push });
      this.shade.addPush(push);
    }
    this.notifyListeners();
  }

  private handleInBackground(event: { push: PushMessage } | { swiped: NotificationTap }) {
    this.count += 1;
    this.backgroundEvents = [...this.backgroundEvents, { number: this.count, ...event }];
  }

  /** Starts the closed application through the notification of a push message. */
  launchWithPush(push: PushMessage) {
    this.start({ push });
  }

  tapNotification(number: number) {
    const { local, push } = this.shade.take(number);
    const tap = local ? tapOf(local) : null;
    if (this.run === null) this.start({ notificationTap: tap, push: push ?? null });
    else {
      // A phone hands the tap over before the application is in front again.
      if (tap) this.tell('notificationTap', tap);
      if (push) this.tell('openedPush', push);
      this.bringToFront();
    }
  }

  swipeNotification(number: number) {
    const { local } = this.notifications.find((shown) => shown.number === number) ?? {};
    this.shade.swipe(number);
    if (local && !local.isOngoing) this.handleInBackground({ swiped: tapOf(local) });
    this.notifyListeners();
  }

  openLink(link: string) {
    this.reach('link', link);
  }

  sendIntent(intent: Intent) {
    this.reach('intent', intent);
  }

  shareFiles(files: File[]) {
    this.reach('files', files);
  }

  /** The phone's password store fills in the sign-in form and sends it. */
  fillIn(credentials: Credentials) {
    this.reach('credentials', credentials);
  }

  /** Allows or refuses what the phone's dialog asks; a finger that is recognised or not. */
  answerPrompt(isAccepted: boolean) {
    this.prompts[0]?.answer(isAccepted);
  }

  // The application's side

  /** Connects a context of the application over the other end of the port. */
  connect(
    { context, backgroundEvent }: Omit<Hello, 'simulatedPhone'>,
    port: MessagePort,
  ): Omit<Welcome, 'simulatedPhone'> {
    if (context === 'application') this.forgetOldApplication();
    const radio: Radio = new Radio(this.shelf, () => this.isBluetoothUsable(), {
      onSightings: (sightings) => connection.tell('sightings', sightings),
      onValue: (subscription, bytes) => connection.tell('value', { subscription, bytes }),
      onLinkLost: (remoteId) => connection.tell('linkLost', { remoteId }),
    });
    const connection = new PhoneConnection(context, port, radio, this.services(radio, backgroundEvent));
    this.connections.add(connection);
    // The page has gone, with whatever it held.
    port.addEventListener('close', () => this.end(connection));
    const { push = null, swiped = null } =
      this.backgroundEvents.find(({ number }) => number === backgroundEvent) ?? {};
    const launch = context === 'application' ? this.launch : { ...noLaunch, push, notificationTap: swiped };
    const { isEmptied } = this;
    if (context === 'application') this.launch = noLaunch;
    this.isEmptied = false;
    this.notifyListeners();
    return { surroundings: this.surroundings, launch, isEmptied };
  }

  private services(radio: Radio, backgroundEvent?: number): PhoneServices {
    return {
      setDepth: (depth) => {
        this.depth = depth;
      },
      recognisePerson: (reason) => this.recognisePerson(reason),
      requestPermission: (permission) => this.requestPermission(permission),
      openSettings: () => {
        this.pressHome();
        this.show('settings');
      },
      createChannel: (channel) => {
        this.channels = [...this.channels.filter(({ id }) => id !== channel.id), channel];
      },
      showNotification: (notification) => {
        if (this.surroundings.permissions.notifications !== 'granted') return;
        this.shade.addLocal(notification);
        this.notifyListeners();
      },
      standingNotifications: () => this.shade.standing,
      removeNotifications: (numbers) => {
        for (const number of numbers) this.shade.swipe(number);
        this.notifyListeners();
      },
      playRingtone: () => {
        this.ringsItself = backgroundEvent === undefined;
        this.ring(true);
      },
      stopRingtone: () => this.ring(false),
      renewPushToken: () => this.renewPushToken(),
      finishBackgroundEvent: () => {
        this.backgroundEvents = this.backgroundEvents.filter(({ number }) => number !== backgroundEvent);
        this.notifyListeners();
      },
      configureService: (configuration) => {
        this.service = configuration;
      },
      startService: () => this.startService(),
      endService: () => this.endService(),
      takePicture: () => this.cameraPicture,
      setCamera: (camera) => {
        this.camera = camera;
        this.notifyListeners();
      },
      lockOrientation: (orientation) => {
        this.lockedOrientation = orientation;
        this.notifyListeners();
      },
      closeApplication: () => this.close(),
      setKeptOn: (isKeptOn) => {
        this.isKeptOn = isKeptOn;
        this.notifyListeners();
      },
      openUrl: (url) => {
        this.openedUrls = [...this.openedUrls, url];
        this.notifyListeners();
        return true;
      },
      logEvent: (name, parameters) => {
        this.events = [...this.events, { time: new Date(), name, parameters }];
        this.notifyListeners();
      },
      useFacility: (facility, call, ...values) => this.useFacility(facility, call, values),
      startScan: (remoteIds) => radio.startScan(remoteIds),
      stopScan: () => radio.stopScan(),
      connectedDevices: () => radio.connectedDevices(),
      connect: (remoteId, timeoutMs) => radio.connect(remoteId, timeoutMs),
      disconnect: (remoteId) => radio.disconnect(remoteId),
      discoverServices: (remoteId) => radio.services(remoteId),
      read: (remoteId, at) => radio.read(remoteId, at),
      write: (remoteId, at, bytes, withResponse) => radio.write(remoteId, at, bytes, withResponse),
      subscribe: (remoteId, at, subscription) => radio.subscribe(remoteId, at, subscription),
      unsubscribe: (subscription) => radio.unsubscribe(subscription),
    };
  }

  private startService() {
    if (!this.service) throw new Error('Nobody has said how the background service runs');
    this.endService();
    this.count += 1;
    this.serviceRun = this.count;
    this.shade.addLocal(this.service.notification);
    this.notifyListeners();
  }

  private endService() {
    if (this.serviceRun === null) return;
    this.serviceRun = null;
    this.endConnections('passive');
    if (this.service) this.shade.remove(this.service.notification.id);
    this.notifyListeners();
  }

  private renewPushToken() {
    this.change({ pushToken: newPushToken(this.name) });
  }

  private async useFacility(facility: PassedOn, call: string, values: unknown[]) {
    const { healthConnect, googleFit } = this.health;
    const calls: object = { healthConnect, googleFit, watch: this.watch }[facility];
    const answer = await (calls as Record<string, (...values: unknown[]) => unknown>)[call](...values);
    this.notifyListeners();
    return answer;
  }

  private async recognisePerson(reason: string) {
    const { kinds, hasScreenLock, answer } = this.surroundings.biometrics;
    if (!kinds.length && !hasScreenLock) throw new Error('Neither biometrics nor a screen lock is set up');
    return answer === 'ask' ? this.ask({ kind: 'biometrics', reason }) : answer === 'recognise';
  }

  private async requestPermission(permission: Permission): Promise<PermissionStatus> {
    const before = this.surroundings.permissions[permission];
    if (before === 'granted' || before === 'permanentlyDenied') return before;
    const isAllowed = await this.ask({ kind: 'permission', permission });
    const refused = before === 'denied' ? 'permanentlyDenied' : 'denied';
    const status = isAllowed ? 'granted' : refused;
    this.setPermission(permission, status);
    return status;
  }

  /** One dialog at a time; the application is not in front meanwhile. */
  private async ask(prompt: Prompt): Promise<boolean> {
    const { run } = this;
    if (!this.prompts.length) this.change({ lifecycle: 'inactive' });
    const isAccepted = await new Promise<boolean>((answer) => {
      this.prompts = [...this.prompts, { prompt, answer }];
      this.notifyListeners();
    });
    this.prompts = this.prompts.filter((other) => other.prompt !== prompt);
    if (!this.prompts.length && run === this.run && this.place === 'application') {
      this.change({ lifecycle: 'resumed' });
    } else this.notifyListeners();
    return isAccepted;
  }

  private isBluetoothUsable() {
    return this.surroundings.isBluetoothOn && this.surroundings.permissions.bluetooth === 'granted';
  }

  private ring(isRinging: boolean) {
    this.isRinging = isRinging;
    this.notifyListeners();
  }

  private start(launch: Partial<Launch> = {}) {
    this.close();
    this.launch = { ...noLaunch, ...launch };
    this.count += 1;
    this.run = this.count;
    this.surroundings = { ...this.surroundings, lifecycle: 'resumed' };
    this.show('application');
  }

  /** Hands something to the application and shows it; an application that starts gets it as its launch. */
  private reach<Name extends keyof PhoneEvents & keyof Launch>(event: Name, value: PhoneEvents[Name]) {
    if (this.run === null) this.start({ [event]: value });
    else if (!this.isConnected) this.launch = { ...this.launch, [event]: value };
    else {
      this.tell(event, value);
      this.bringToFront();
    }
  }

  private bringToFront() {
    if (this.place !== 'application') this.move(toTheFront);
    this.show('application');
  }

  private move(states: LifecycleState[]) {
    if (this.run === null) return;
    for (const lifecycle of states) this.change({ lifecycle });
  }

  private show(place: SimulatedPhone['place']) {
    this.place = place;
    this.notifyListeners();
  }

  /** Its page was loaded again. */
  private forgetOldApplication() {
    this.endConnections('application');
    this.depth = 1;
    this.lockedOrientation = null;
    this.isKeptOn = false;
    this.camera = 'off';
  }

  private endConnections(context: PhoneContext) {
    for (const connection of this.connections) if (connection.context === context) this.end(connection);
  }

  private end(connection: PhoneConnection) {
    connection.end();
    this.connections.delete(connection);
  }

  private tell<Name extends keyof PhoneEvents>(event: Name, value: PhoneEvents[Name]) {
    for (const connection of this.connections) {
      if (connection.context === 'application') connection.tell(event, value);
    }
  }
}
