import { ChangeNotifier } from '@/core/domain/change_notifier';
import { DeviceShelf } from '../devices/device_shelf';
import { readyDevices } from '../devices/ready_devices';
import type { Hello, Welcome } from '../phone/protocol';
import { SimulatedPhone } from '../phone/simulated_phone';
import { newPushToken } from '../phone/surroundings';
import { DemoServer } from './demo_server';
import type { DeskApi, PhoneName } from './desk_api';
import type { Preset } from './preset';

const pushesEveryMs = 1000;

/** The phones on the desk, each with an origin of its own and so with its own stores. */
export class Desk extends ChangeNotifier implements DeskApi {
  readonly devices = new DeviceShelf();
  readonly server = new DemoServer();
  readonly phones: DeskApi['phones'];
  /** The phone that the panel belongs to. */
  selected: SimulatedPhone;

  constructor(private readonly preset: Preset) {
    super();
    for (const device of readyDevices()) this.devices.add(device);
    this.phones = { patient: this.newPhone('patient') };
    this.selected = this.phones.patient;
    if (preset.phones > 1) this.addPhone();
    window.addEventListener('message', (message) => this.welcome(message));
    setInterval(() => void this.deliverPushes().catch(console.debug), pushesEveryMs);
  }

  select(phone: SimulatedPhone) {
    this.selected = phone;
    this.notifyListeners();
  }

  addPhone(): SimulatedPhone {
    this.phones.carer ??= this.newPhone('carer');
    this.notifyListeners();
    return this.phones.carer;
  }

  async startAs(phone: SimulatedPhone, username: string) {
    await this.server.found;
    const person = this.server.person(username);
    phone.deleteAllData({ link: this.server.instanceOf(person).url, credentials: person });
  }

  /** The application's page on the phone, or another page of it. */
  addressOf(phone: SimulatedPhone, page = 'simulated.html') {
    return `${location.protocol}//${phone.name}.${location.host}/${page}`;
  }

  /** What the demo platform sends to a phone reaches it, as over a messaging service. */
  private async deliverPushes() {
    const phones = Object.values(this.phones).filter(({ surroundings }) => surroundings.isPushServiceInReach);
    const tokens = phones.map(({ surroundings }) => surroundings.pushToken);
    for (const { token, data } of await this.server.takePushes(tokens)) {
      phones.find(({ surroundings }) => surroundings.pushToken === token)?.sendPush({ data });
    }
  }

  private newPhone(name: PhoneName) {
    const { surroundings, link, isStarted } = this.preset;
    // The phone outlives the desk's page, as its stores do.
    const key = `desk: push token of ${name}`;
    const pushToken = localStorage.getItem(key) ?? newPushToken(name);
    const phone = new SimulatedPhone(name, this.devices, { pushToken, ...surroundings });
    phone.addListener(() => localStorage.setItem(key, phone.surroundings.pushToken));
    if (link) phone.openLink(link);
    else if (isStarted) phone.open();
    return phone;
  }

  private welcome({ data, origin, source }: MessageEvent<Hello>) {
    if (data?.simulatedPhone !== 'hello') return;
    const phone = Object.values(this.phones).find((each) => origin === new URL(this.addressOf(each)).origin);
    if (!phone) return;
    const { port1, port2 } = new MessageChannel();
    const welcome: Welcome = { simulatedPhone: 'welcome', ...phone.connect(data, port1) };
    source?.postMessage(welcome, { targetOrigin: origin, transfer: [port2] });
  }
}
