import { ConfigHolder } from '@/core/configuration/config_holder';
import { connectivityManager } from '@/core/connectivity/connectivity_manager';
import { sessionManager } from '@/core/session/session_manager';
import { MessageContainer } from '@/models/message_container.model';
import { platform } from '@/platform/platform';
import type { WebSocketChannel } from '@/platform/web_socket/web_sockets';
import * as Utils from '@/utils/utils';

/** The server closes a connection in this way to have it opened anew. */
const renewalCodes: readonly (number | null)[] = [1000, 1002, 1005];
/** One that ends sooner would end again: the next beat opens it. */
const shortestLifeMs = 5000;
/** A server that knows the person already asks for nothing, and then they can speak. */
const greetingMs = 2000;

export enum Heartbeat {
  usual = 30_000,
  /** While somebody calls, the server looks closer at who is there. */
  calling = 5000,
}

interface Ends {
  /** What was sent to the person while there was no connection has not come. */
  onOpened(): void;
  onFrame(frame: MessageContainer): void;
  /** The connection has broken off by itself. */
  onLost(): void;
}

/** The one socket over which the server reaches a signed-in person. It is opened anew whenever it breaks. */
export class SignalingConnection {
  /** A logout has closed the socket for good, until somebody signs in. */
  isLoggedOut = false;
  isAppPaused = false;
  private channel: WebSocketChannel | null = null;
  private openedAt = 0;
  private heartbeat = Heartbeat.usual;
  private heartbeatTimer: ReturnType<typeof setInterval> | undefined;
  private isProfileAwaited = false;
  /** What can't be said before the server knows who speaks: it would be lost. Null once it does. */
  private unsaid: MessageContainer[] | null = [];
  private greetingTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly ends: Ends) {}

  get isOpen() {
    return this.channel !== null;
  }

  connect() {
    this.isLoggedOut = false;
    this.close();
    const address = `${ConfigHolder.apiUrl.replace(/^http/, 'ws')}/signaling`;
    const channel = platform.webSockets.open(address, {
      onMessage: (text) => channel === this.channel && this.receive(text),
      onClose: (code, reason) => channel === this.channel && this.onClose(code, reason),
    });
    this.channel = channel;
    this.openedAt = Date.now();
    this.unsaid = [];
    this.greetingTimer = setTimeout(() => this.speakUp(), greetingMs);
    this.beat();
    this.ends.onOpened();
  }

  /** Throws without a connection: then the server will never hear it. */
  send(frame: MessageContainer) {
    if (!this.channel) throw new Error(`There is no connection for ${frame}`);
    if (this.unsaid) this.unsaid.push(frame);
    else this.write(frame);
  }

  setHeartbeat(heartbeat: Heartbeat) {
    if (heartbeat === this.heartbeat) return;
    this.heartbeat = heartbeat;
    if (this.heartbeatTimer) this.beat();
  }

  /** Opens the connection if it is missing and wanted; otherwise lets the server know that somebody is there. */
  keepAlive() {
    if (this.channel) this.sendHeartbeat();
    else if (this.isLoggedOut || this.isAppPaused || !sessionManager.isLoggedIn) return;
    else if (connectivityManager.hasConnectivity) this.connect();
  }

  close() {
    clearInterval(this.heartbeatTimer);
    this.heartbeatTimer = undefined;
    clearTimeout(this.greetingTimer);
    this.isProfileAwaited = false;
    const { channel } = this;
    this.channel = null;
    channel?.close();
  }

  /** The profile of a session that was taken up again can come after the server has asked for it. */
  onProfileLoaded() {
    if (this.isProfileAwaited) this.authenticate().catch(Utils.logFailure);
  }

  private beat() {
    clearInterval(this.heartbeatTimer);
    this.sendHeartbeat();
    this.heartbeatTimer = setInterval(() => this.keepAlive(), this.heartbeat);
  }

  private sendHeartbeat() {
    this.channel?.send(JSON.stringify(MessageContainer.heartBeat(sessionManager.credentials)));
  }

  private write(frame: MessageContainer) {
    this.channel?.send(JSON.stringify(frame));
    void Utils.log(`Websocket sent: ${frame}`);
  }

  private speakUp() {
    const { unsaid } = this;
    this.unsaid = null;
    for (const frame of unsaid ?? []) this.write(frame);
  }

  private receive(text: string) {
    try {
      const frame = MessageContainer.fromJson(JSON.parse(text));
      void Utils.log(`Websocket received: ${frame}`);
      if (frame.action === 'nosession') this.authenticate().catch(Utils.logFailure);
      else this.ends.onFrame(frame);
    } catch (error) {
      Utils.logFailure(error);
    }
  }

  private async authenticate() {
    clearTimeout(this.greetingTimer);
    this.unsaid ??= [];
    const { channel } = this;
    this.isProfileAwaited = !sessionManager.userProfile;
    if (this.isProfileAwaited || !(await Utils.verifyAndRefreshAccessToken())) return;
    const { userProfile, credentials } = sessionManager;
    if (!userProfile || !channel || channel !== this.channel) return;
    this.write(MessageContainer.authenticate(userProfile, credentials));
    this.speakUp();
  }

  private onClose(code: number | null, reason: string) {
    void Utils.log(`Connection closed: ${code} ${reason}`);
    this.channel = null;
    clearTimeout(this.greetingTimer);
    this.ends.onLost();
    const isRenewal = renewalCodes.includes(code) && Date.now() - this.openedAt >= shortestLifeMs;
    if (isRenewal) this.keepAlive();
  }
}
