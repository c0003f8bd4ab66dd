import { ConfigHolder } from '@/core/configuration/config_holder';
import { connectivityManager } from '@/core/connectivity/connectivity_manager';
import { sessionManager } from '@/core/session/session_manager';
import { MessageContainer } from '@/models/message_container.model';
import { joinAddress } from '@/network/request_encoding';
import { platform } from '@/platform/platform';
import type { WebSocketChannel } from '@/platform/web_socket/web_sockets';
import * as Utils from '@/utils/utils';
import { atMost } from '@/utils/waiting';

/** The server closes a connection in this way to have it opened anew. */
const renewalCodes: readonly (number | null)[] = [1000, 1002, 1005];
/** One that ends sooner would end again: the next beat opens it. */
const shortestLifeMs = 5000;
/** A server that knows the person already asks for nothing, and then they can speak. */
const greetingMs = 2000;
/** Longer than this, nobody waits to be heard. */
const patienceMs = 15_000;

export enum Heartbeat {
  usual = 30_000,
  /** While somebody calls, the server looks closer at who is there. */
  calling = 5000,
}

interface Ends {
  /** The server didn't know who is there: what either side has said meanwhile is lost. */
  onMissed(): void;
  /** The server knows who is there: from now on it tells them everything. */
  onHeard(): void;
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
  /** For whom, and at which server, it was opened. */
  private purpose = '';
  private openedAt = Date.now();
  private heartbeat = Heartbeat.usual;
  private heartbeatTimer: ReturnType<typeof setInterval> | undefined;
  private isProfileAwaited = false;
  /** The server knows who speaks. Before that, everything but a heartbeat would be lost. */
  isHeard = false;
  /** Those who have something to say: they learn whether they are heard. */
  private waiting: ((isHeard: boolean) => void)[] = [];
  private greetingTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly ends: Ends) {}

  get isOpen() {
    return this.channel !== null;
  }

  /** It serves the person who is signed in now. */
  get isCurrent() {
    return this.isOpen && this.purpose === currentPurpose();
  }

  connect() {
    this.isLoggedOut = false;
    this.close();
    const start = Date.now();
    const channel = platform.webSockets.open(
      joinAddress(ConfigHolder.apiUrl.replace(/^http/, 'ws'), '/signaling'),
      {
        onOpen: () => channel === this.channel && this.onOpen(Date.now() - start),
        onMessage: (text) => channel === this.channel && this.receive(text),
        onClose: (code, reason) => channel === this.channel && this.onClose(code, reason),
      },
    );
    this.channel = channel;
    this.purpose = currentPurpose();
    this.beat();
  }

  /**
   * Done once the frame has left on a connection on which the server knows who speaks; fails when none comes about.
   * The frame is built at that moment: null when it isn't worth saying any more.
   */
  async send(build: () => MessageContainer | null) {
    if (!this.channel) this.keepAlive();
    if (!this.channel) throw new Error('There is no connection to the server');
    if (!this.isHeard) {
      const isHeard = new Promise<boolean>((resolve) => this.waiting.push(resolve));
      if (!(await atMost(patienceMs, isHeard, false))) throw new Error('The server could not be reached');
    }
    const frame = build();
    if (frame) this.write(frame);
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
    const { channel } = this;
    this.forgetChannel();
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

  /** The first one makes the server ask who is there. */
  private sendHeartbeat() {
    this.channel?.send(JSON.stringify(MessageContainer.heartBeat(sessionManager.credentials)));
  }

  private write(frame: MessageContainer) {
    if (!this.channel?.send(JSON.stringify(frame))) throw new Error(`The connection ends before ${frame}`);
    void Utils.log(`Websocket sent: ${frame}`);
  }

  private onOpen(openingMs: number) {
    this.openedAt = Date.now();
    // On a slow line the server's question takes its time too.
    this.greetingTimer = setTimeout(() => this.letSpeak(true), Math.max(greetingMs, openingMs));
    this.ends.onMissed();
  }

  private letSpeak(isHeard: boolean) {
    this.isHeard = isHeard;
    for (const speak of this.waiting.splice(0)) speak(isHeard);
    if (isHeard) this.ends.onHeard();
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
    const { channel, isHeard } = this;
    this.isHeard = false;
    if (isHeard) this.ends.onMissed();
    this.isProfileAwaited = !sessionManager.userProfile;
    if (this.isProfileAwaited || !(await Utils.verifyAndRefreshAccessToken())) return;
    const { userProfile, credentials } = sessionManager;
    if (!userProfile || !channel || channel !== this.channel) return;
    this.write(MessageContainer.authenticate(userProfile, credentials));
    this.letSpeak(true);
  }

  private onClose(code: number | null, reason: string) {
    void Utils.log(`Connection closed: ${code} ${reason}`);
    this.forgetChannel();
    this.ends.onLost();
    const isRenewal = renewalCodes.includes(code) && Date.now() - this.openedAt >= shortestLifeMs;
    if (isRenewal) this.keepAlive();
  }

  private forgetChannel() {
    this.channel = null;
    clearTimeout(this.greetingTimer);
    this.isProfileAwaited = false;
    this.letSpeak(false);
  }
}

const currentPurpose = () => `${sessionManager.credentials.username} ${ConfigHolder.apiUrl}`;
