import { WebSocket } from 'ws';
import { CredentialsModel } from '@/models/credentials.model';
import { authenticationRepository } from '@/repositories/authentication.repository';
import { type DemoPlatform, people } from '../../../../demo/server';

type Frame = Record<string, unknown>;

/** The phone of the one at the other end, as far as the platform hears of it. It speaks only with Anna. */
export class OtherPhone {
  /** What the platform has told it, by action. */
  readonly heard: Frame[] = [];

  private constructor(
    private readonly socket: WebSocket,
    private readonly username: string,
    private readonly idChat: number,
  ) {
    socket.on('message', (data) => this.heard.push(JSON.parse(String(data))));
  }

  static async signIn(demo: DemoPlatform, username: string) {
    const { password } = people.find((each) => each.username === username)!;
    const credentials = await authenticationRepository.login(password, username);
    if (!(credentials instanceof CredentialsModel)) throw new Error(`${username} could not sign in`);
    const socket = new WebSocket(`${demo.url.replace('http', 'ws')}/signaling`);
    await new Promise((resolve) => socket.once('open', resolve));
    const { accessToken } = credentials;
    socket.send(JSON.stringify({ action: 'authentication', authentication: { username, accessToken } }));
    const account = demo.data.account(username)!;
    const { idChat } = demo.data.chats
      .of(account)
      .find(({ members }) => members.some((member) => member.username === 'anna'))!;
    const phone = new OtherPhone(socket, username, idChat);
    while (demo.signal(username, {}) === 0) await new Promise((resolve) => setTimeout(resolve, 5));
    return phone;
  }

  say(key: string, action: string | undefined, more: Frame = {}) {
    const issuer = { name: this.username, username: this.username, imgurl: '' };
    const conferenceID = this.heard.findLast((frame) => frame.conferenceID)?.conferenceID ?? '';
    const frame = { key, action, conferenceID, idChat: this.idChat, issuer, receiver: { username: 'anna' } };
    this.socket.send(JSON.stringify({ ...frame, ...more }));
  }

  /** Something about a call. */
  call(action: string, more: Frame = {}) {
    this.say('videoconference', action, more);
  }

  get actions() {
    return this.heard.flatMap(({ action }) => action ?? []);
  }

  close() {
    this.socket.close();
  }
}
