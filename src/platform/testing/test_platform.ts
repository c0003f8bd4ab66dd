import { CurrentStream, EventStream } from '@/utils/event_stream';
import type { ServiceConfiguration } from '../background_service/background_service';
import type { BatteryStatus } from '../battery/battery';
import type { BiometricKind } from '../biometrics/biometrics';
import { noBluetooth } from '../bluetooth/no_bluetooth';
import type { LiveCamera } from '../camera/camera';
import type { NetworkKind } from '../connectivity/connectivity';
import { SqlDatabases } from '../database/sql_databases';
import type { Food } from '../food_labelers/food_labelers';
import { HttpTransportError } from '../http/http_transport';
import type { LifecycleState } from '../lifecycle/lifecycle';
import type { Intent } from '../links/links';
import type { Position, StreetAddress } from '../location/location';
import type {
  LocalNotification,
  NotificationChannel,
  NotificationTap,
} from '../notifications/local_notifications';
import type { Permission, PermissionStatus } from '../permissions/permissions';
import type { Platform } from '../platform';
import type { PushMessage } from '../push/push_messaging';
import { directHttp } from './direct_http';
import { directWebSockets } from './direct_web_sockets';
import {
  MemoryDisk,
  memoryBoxes,
  memoryDatabaseFiles,
  memoryLogFile,
  memoryPreferences,
  memorySecrets,
  memoryWindows,
} from './memory_stores';
import { TestCalls, TestStream } from './test_calls';
import type { TestGoogleFit } from './test_google_fit';
import type { TestHealthConnect } from './test_health_connect';
import type { TestWatch } from './test_watch';
import { throughNetwork } from './through_network';

/** What started the application, besides the person. */
export interface Launch {
  link?: string;
  intent?: Intent;
  files?: File[];
  push?: PushMessage;
  tap?: NotificationTap;
}

export interface TestPhoneFacts {
  flavor: string;
  version: string;
  buildNumber: string;
  timeZone: string;
  languages: string[];
  device: Record<string, unknown>;
  /** What the operator has set; the application has it after a fetch. */
  remoteConfig: Record<string, string>;
}

export type CameraAbilities = Pick<LiveCamera, 'zoom' | 'exposure' | 'canLight'>;

/** A test changes these between two steps, and looks here at what the application did. */
export interface TestSurroundings extends TestPhoneFacts {
  /** The person's answer when the application asks. Until then a permission is denied. */
  permissionAnswers: Record<Permission, PermissionStatus>;
  permissions: Partial<Record<Permission, PermissionStatus>>;
  biometrics: { isSupported: boolean; kinds: BiometricKind[]; recognisesPerson: boolean };
  /** What runs while the application is not on screen; null as long as nothing has been configured. */
  backgroundService: { configuration: ServiceConfiguration | null; isRunning: boolean; canStart: boolean };
  location: { isEnabled: boolean; position: Position | null; address: StreetAddress | null };
  channels: NotificationChannel[];
  /** The notifications that the phone shows now. */
  notifications: LocalNotification[];
  /** The phone's address for push messages. */
  pushToken: string;
  isRinging: boolean;
  isRecording: boolean;
  isPlaying: boolean;
  isScreenKeptOn: boolean;
  orientation: 'portrait' | 'landscape' | 'free';
  isApplicationClosed: boolean;
  isDiskFull: boolean;
  openedUrls: string[];
  /** What the person chooses when asked for a file or photo; nothing without it. */
  chosenFile: File | null;
  /** What the live camera can do; null on a phone without one. */
  camera: CameraAbilities | null;
  isCameraOn: boolean;
  /** What the frames of the camera show, one after another; null for nothing that can be read. */
  shownBarcodes: (string | null)[];
  /** What the phone recognises in them, one after another; null for no food. */
  shownFoods: (Food | null)[];
  /** The digits in every photograph; null while none can be read. */
  shownDigits: string | null;
  savedFiles: File[];
  analyticsEvents: { name: string; parameters: Record<string, string | number> }[];
  userProperties: Record<string, string>;
  recordedErrors: unknown[];
}

/** A phone in memory. Each facility can also be replaced: `phone.http = …`. */
export interface TestPlatform extends Platform {
  readonly surroundings: TestSurroundings;
  readonly calls: TestCalls;
  readonly googleFit: TestGoogleFit;
  readonly healthConnect: TestHealthConnect;
  readonly watch: TestWatch;
  setNetwork(kind: NetworkKind): void;
  setLifecycle(state: LifecycleState): void;
  setBattery(status: BatteryStatus): void;
  pressBack(): void;
  openLink(link: string): void;
  sendIntent(intent: Intent): void;
  shareFiles(files: File[]): void;
  /** A push message arrives while the application is in front. */
  receivePush(data: Record<string, string>): void;
  /** The person taps a push message's notification while the application is in the background. */
  openPush(data: Record<string, string>): void;
  tapNotification(id: number): void;
  /** The page in a web view posts a text to its channel. */
  sendFromWebView(channel: string, message: string): void;
  /** The application starts anew, or a second time, on the same phone: what was stored is there. */
  restart(launch?: Launch): TestPlatform;
}

const defaultFacts: TestPhoneFacts = {
  flavor: 'qa',
  version: '1.0.0',
  buildNumber: '1',
  timeZone: 'Europe/Lisbon',
  languages: ['en-US'],
  device: { manufacturer: 'Test', model: 'Phone', 'version.release': '14' },
  remoteConfig: {},
};

/** A fresh phone for one test: install it with `installPlatform(testPlatform())`. */
export function testPlatform(facts: Partial<TestPhoneFacts> = {}): TestPlatform {
  return createPhone(new MemoryDisk(), newSurroundings({ ...defaultFacts, ...facts }), {}, 'wifi');
}

const newSurroundings = (facts: TestPhoneFacts): TestSurroundings => ({
  ...facts,
  permissionAnswers: {
    bluetooth: 'granted',
    location: 'granted',
    locationAlways: 'granted',
    ignoreBatteryOptimizations: 'granted',
    camera: 'granted',
    microphone: 'granted',
    notifications: 'granted',
    storage: 'granted',
  },
  permissions: {},
  biometrics: { isSupported: true, kinds: ['fingerprint'], recognisesPerson: true },
  backgroundService: { configuration: null, isRunning: false, canStart: true },
  location: { isEnabled: true, position: null, address: null },
  channels: [],
  notifications: [],
  pushToken: 'push-token',
  isRinging: false,
  isRecording: false,
  isPlaying: false,
  isScreenKeptOn: false,
  orientation: 'free',
  isApplicationClosed: false,
  isDiskFull: false,
  openedUrls: [],
  chosenFile: null,
  camera: { zoom: { min: 1, max: 1 }, exposure: { min: 0, max: 0 }, canLight: false },
  isCameraOn: false,
  shownBarcodes: [],
  shownFoods: [],
  shownDigits: '',
  savedFiles: [],
  analyticsEvents: [],
  userProperties: {},
  recordedErrors: [],
});

function createPhone(
  disk: MemoryDisk,
  surroundings: TestSurroundings,
  launch: Launch,
  network: NetworkKind,
): TestPlatform {
  const kind = new CurrentStream<NetworkKind>(network);
  const state = new CurrentStream<LifecycleState>('resumed');
  const battery = new CurrentStream<BatteryStatus | null>({ level: 80, isCharging: false });
  const links = new EventStream<string>();
  const intents = new EventStream<Intent>();
  const files = new EventStream<File[]>();
  const messages = new EventStream<PushMessage>();
  const openedMessages = new EventStream<PushMessage>();
  const taps = new EventStream<NotificationTap>();
  const webViewMessages = new EventStream<{ channel: string; message: string }>();
  let activeConfig = new Map(disk.remoteConfig);
  let lastFetch = Number.NEGATIVE_INFINITY;
  let depth = 1;
  let onBack = () => {};

  const permissionNow = (permission: Permission) => surroundings.permissions[permission] ?? 'denied';

  return {
    surroundings,

    // The application's side.
    analytics: {
      async logEvent(name, parameters = {}) {
        surroundings.analyticsEvents.push({ name, parameters });
      },
      async setUserProperty(name, value) {
        surroundings.userProperties[name] = value;
      },
      setCrashCollectionEnabled: async () => {},
      async recordError(error) {
        surroundings.recordedErrors.push(error);
      },
    },
    audio: {
      async record() {
        surroundings.isRecording = true;
        const end = async () => {
          surroundings.isRecording = false;
        };
        return { stop: () => end().then(() => new Blob(['what was said'])), cancel: end };
      },
      async play() {
        surroundings.isPlaying = true;
        return () => {
          surroundings.isPlaying = false;
        };
      },
    },
    back: {
      onBack(handler) {
        onBack = handler;
      },
      setDepth(value) {
        depth = value;
      },
    },
    backgroundService: {
      outlivesApplication: true,
      async configure(configuration) {
        surroundings.backgroundService.configuration = configuration;
      },
      async start() {
        const service = surroundings.backgroundService;
        service.isRunning = service.canStart;
        return service.isRunning;
      },
      isRunning: async () => surroundings.backgroundService.isRunning,
      requestStop() {
        surroundings.backgroundService.isRunning = false;
      },
      readingsSent: new EventStream(),
    },
    barcodes: { read: async () => surroundings.shownBarcodes.shift() ?? null },
    battery: { status: battery },
    biometrics: {
      isSupported: async () => surroundings.biometrics.isSupported,
      getAvailableKinds: async () => surroundings.biometrics.kinds,
      authenticate: async () => surroundings.biometrics.recognisesPerson,
    },
    bluetooth: noBluetooth(),
    build: {
      getFlavor: async () => surroundings.flavor,
      getVersion: async () => surroundings.version,
      getBuildNumber: async () => surroundings.buildNumber,
      getPackageName: async () => 'kelvora.test',
      getTimeZone: async () => surroundings.timeZone,
      getDeviceInformation: async () => surroundings.device,
      getLanguages: () => surroundings.languages,
    },
    calls: new TestCalls(),
    camera: {
      async open() {
        if (!surroundings.camera) throw new Error('The phone has no camera');
        surroundings.isCameraOn = true;
        return {
          ...surroundings.camera,
          picture: new TestStream('camera', ['video']) as unknown as MediaStream,
          change: async () => {},
          takeFrame: async () => new Blob(['what the camera sees']),
          close() {
            surroundings.isCameraOn = false;
          },
        };
      },
    },
    connectivity: { kind },
    databases: new SqlDatabases(memoryDatabaseFiles(disk, surroundings)),
    displayReaders: {
      open: () => ({
        async read(photo) {
          if (surroundings.shownDigits === null) throw new Error('The photograph can not be read');
          return { digits: surroundings.shownDigits, picture: photo };
        },
        close() {},
      }),
    },
    encryptedBoxes: memoryBoxes(disk),
    files: {
      pickFile: async () => surroundings.chosenFile,
      pickImage: async () => surroundings.chosenFile,
      async save(file) {
        surroundings.savedFiles.push(file);
      },
    },
    foodLabelers: {
      open: () => ({
        ready: Promise.resolve(),
        label: async () => [surroundings.shownFoods.shift()].filter((food) => food != null),
        close() {},
      }),
    },
    googleFit: disk.googleFit,
    healthConnect: disk.healthConnect,
    http: {
      async send(request) {
        if (kind.value === 'none') throw new HttpTransportError('connection', 'The phone has no network');
        return directHttp.send(request);
      },
    },
    intents: { getInitialIntent: async () => launch.intent ?? null, intents },
    lifecycle: { state },
    links: { getInitialLink: async () => launch.link ?? null, links },
    location: {
      isServiceEnabled: async () => surroundings.location.isEnabled,
      async getPosition() {
        if (!surroundings.location.position) throw new Error('The phone does not know where it is');
        return surroundings.location.position;
      },
      findAddress: async () => surroundings.location.address,
    },
    logFile: memoryLogFile(disk),
    notifications: {
      areEnabled: async () => permissionNow('notifications') === 'granted',
      async createChannel(channel) {
        surroundings.channels.push(channel);
      },
      async show(notification) {
        const others = surroundings.notifications.filter(({ id }) => id !== notification.id);
        surroundings.notifications = [...others, notification];
      },
      async removeWhere(test) {
        surroundings.notifications = surroundings.notifications.filter(
          (notification) => notification.isOngoing || !test(notification),
        );
      },
      taps,
      getLaunchTap: async () => launch.tap ?? null,
    },
    permissions: {
      check: async (permission) => permissionNow(permission),
      async request(permission) {
        if (permissionNow(permission) === 'denied') {
          surroundings.permissions[permission] = surroundings.permissionAnswers[permission];
        }
        return permissionNow(permission);
      },
      openSettings: async () => true,
    },
    preferences: memoryPreferences(disk),
    push: {
      getToken: async () => surroundings.pushToken,
      whenReachable: async () => {},
      async deleteToken() {
        surroundings.pushToken += ' renewed';
      },
      messages,
      openedMessages,
      getInitialMessage: async () => launch.push ?? null,
    },
    remoteConfig: {
      async fetchAndActivate({ minimumIntervalMs }) {
        if (Date.now() - lastFetch < minimumIntervalMs) return;
        if (kind.value === 'none') throw new Error('The phone has no network');
        activeConfig = new Map(Object.entries(surroundings.remoteConfig));
        disk.remoteConfig.clear();
        for (const [key, value] of activeConfig) disk.remoteConfig.set(key, value);
        lastFetch = Date.now();
      },
      get: (key) => activeConfig.get(key),
    },
    ringtone: {
      getUri: async () => null,
      async play() {
        surroundings.isRinging = true;
      },
      async stop() {
        surroundings.isRinging = false;
      },
    },
    screen: {
      async lockPortrait() {
        surroundings.orientation = 'portrait';
      },
      async lockLandscape() {
        surroundings.orientation = 'landscape';
      },
      async unlockOrientation() {
        surroundings.orientation = 'free';
      },
      async keepOn() {
        surroundings.isScreenKeptOn = true;
        return () => {
          surroundings.isScreenKeptOn = false;
        };
      },
      async closeApplication() {
        surroundings.isApplicationClosed = true;
      },
      async openUrl(url) {
        surroundings.openedUrls.push(url);
        return true;
      },
    },
    secureStorage: memorySecrets(disk),
    sharedFiles: { getInitialFiles: async () => launch.files ?? [], files },
    updates: { install: async () => {}, startNewest: async () => false },
    watch: disk.watch,
    webSockets: throughNetwork(directWebSockets, kind),
    webViews: {
      open: (url, channel) => ({
        source: url,
        listen: (_frame, onMessage) =>
          webViewMessages.listen((sent) => sent.channel === channel && onMessage(sent.message)),
      }),
    },
    windows: memoryWindows(disk),

    // The side of the person, the network and other applications.
    setNetwork: (value) => kind.add(value),
    setLifecycle: (value) => state.add(value),
    setBattery: (value) => battery.add(value),
    pressBack() {
      if (depth > 1) onBack();
    },
    openLink: (link) => links.add(link),
    sendIntent: (intent) => intents.add(intent),
    shareFiles: (shared) => files.add(shared),
    receivePush: (data) => messages.add({ data }),
    openPush: (data) => openedMessages.add({ data }),
    tapNotification(id) {
      const tapped = surroundings.notifications.find((notification) => notification.id === id);
      if (!tapped) throw new Error(`The phone shows no notification ${id}`);
      surroundings.notifications = surroundings.notifications.filter(
        (notification) => notification !== tapped,
      );
      taps.add({ id, payload: tapped.payload });
    },
    sendFromWebView: (channel, message) => webViewMessages.add({ channel, message }),
    restart: (next = {}) => createPhone(disk, surroundings, next, kind.value),
  };
}
