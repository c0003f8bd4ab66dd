import type { Analytics } from './analytics/analytics';
import type { Audio } from './audio/audio';
import type { SystemBack } from './back/system_back';
import type { BackgroundService } from './background_service/background_service';
import type { Barcodes } from './barcodes/barcodes';
import type { Battery } from './battery/battery';
import type { Biometrics } from './biometrics/biometrics';
import type { BluetoothCentral } from './bluetooth/bluetooth_central';
import type { BuildFacts } from './build_facts/build_facts';
import type { Calls } from './calls/calls';
import type { Camera } from './camera/camera';
import type { Connectivity } from './connectivity/connectivity';
import type { Databases } from './database/database';
import type { DisplayReaders } from './display_readers/display_readers';
import type { EncryptedBoxes } from './encrypted_boxes/encrypted_boxes';
import type { Files } from './files/files';
import type { FoodLabelers } from './food_labelers/food_labelers';
import type { GoogleFit } from './google_fit/google_fit';
import type { HealthConnect } from './health_connect/health_connect';
import type { HttpTransport } from './http/http_transport';
import type { Lifecycle } from './lifecycle/lifecycle';
import type { Intents, Links, SharedFiles } from './links/links';
import type { Location } from './location/location';
import type { LogFile } from './log_file/log_file';
import type { LocalNotifications } from './notifications/local_notifications';
import type { Permissions } from './permissions/permissions';
import type { Preferences } from './preferences/preferences';
import type { PushMessaging } from './push/push_messaging';
import type { RemoteConfig } from './remote_config/remote_config';
import type { Ringtone } from './ringtone/ringtone';
import type { Screen } from './screen/screen';
import type { SecureStorage } from './secure_storage/secure_storage';
import type { Updates } from './updates/updates';
import type { Watch } from './watch/watch';
import type { WebSockets } from './web_socket/web_sockets';
import type { WebViews } from './web_view/web_view';
import type { Windows } from './windows/windows';

/** Every facility of the phone that the application uses. */
export interface Platform {
  analytics: Analytics;
  audio: Audio;
  back: SystemBack;
  backgroundService: BackgroundService;
  barcodes: Barcodes;
  battery: Battery;
  biometrics: Biometrics;
  bluetooth: BluetoothCentral;
  build: BuildFacts;
  calls: Calls;
  camera: Camera;
  connectivity: Connectivity;
  databases: Databases;
  displayReaders: DisplayReaders;
  encryptedBoxes: EncryptedBoxes;
  files: Files;
  foodLabelers: FoodLabelers;
  googleFit: GoogleFit;
  healthConnect: HealthConnect;
  http: HttpTransport;
  intents: Intents;
  lifecycle: Lifecycle;
  links: Links;
  location: Location;
  logFile: LogFile;
  notifications: LocalNotifications;
  permissions: Permissions;
  preferences: Preferences;
  push: PushMessaging;
  remoteConfig: RemoteConfig;
  ringtone: Ringtone;
  screen: Screen;
  secureStorage: SecureStorage;
  sharedFiles: SharedFiles;
  updates: Updates;
  watch: Watch;
  webSockets: WebSockets;
  webViews: WebViews;
  windows: Windows;
}

/** The phone that the application runs on. It is installed once, before anything else runs. */
export let platform: Platform;

export function installPlatform(phone: Platform) {
  platform = phone;
}
