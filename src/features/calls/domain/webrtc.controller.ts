import { ConfigHolder } from '@/core/configuration/config_holder';
import { connectivityManager } from '@/core/connectivity/connectivity_manager';
import { BaseController } from '@/core/domain/base_controller';
import { register } from '@/core/injection/get_it';
import { sessionLifecycle } from '@/core/listeners/lifecycle.listener';
import { sessionManager } from '@/core/session/session_manager';
import { MessageContainer } from '@/models/message_container.model';
import { platform } from '@/platform/platform';
import type { WebSocketChannel } from '@/platform/web_socket/web_sockets';
import * as Utils from '@/utils/utils';

const heartbeatMs = 30_000;

/** Keeps the one socket over which the server reaches a signed-in person. */
export class WebRTCController extends BaseController {
  /** A logout has closed the socket for good, until somebody signs in. */
  isLoggedOut = false;
  isHeartbeatRunning = false;
  private isAppPaused = false;
  private isProfileAwaited = false;
  private signalingChannel: WebSocketChannel | null = null;
  private heartbeatTimer: ReturnType<typeof setInterval> | undefined;

  constructor() {
    super();
    this.endWithThis(sessionManager.onLogOut(() => this.logOut()));
    this.endWithThis(sessionManager.profileSwitched.listen(() => this.connectToSignalingServer()));
    this.endWithThis(
      sessionManager.userUpdatedStream.listen(() => {
        if (this.isProfileAwaited) this.authenticate().catch(Utils.logFailure);
      }),
    );
    this.endWithThis(
      connectivityManager.connectivityChangedStream.listen((isConnected) => {
        if (isConnected) this.keepAlive();
      }),
    );
    this.endWithThis(
      sessionLifecycle.listen((state) => {
        if (state === 'paused') this.disconnectWebRTCSocket();
        else this.reconnectWebRTCSocket();
      }),
    );
  }

  connectToSignalingServer() {
    this.isLoggedOut = false;
    this.closeChannel();
    const address = `${ConfigHolder.apiUrl.replace(/^http/, 'ws')}/signaling`;
    const channel = platform.webSockets.open(address, {
      onMessage: (text) => this.onMessageReceived(text),
      onClose: (code, reason) => {
        if (channel !== this.signalingChannel) return;
        void Utils.log(`Connection closed: ${code} ${reason}`);
        this.signalingChannel = null;
      },
    });
    this.signalingChannel = channel;
    this.sendHeartbeat();
    this.heartbeatTimer = setInterval(() => this.keepAlive(), heartbeatMs);
    this.isHeartbeatRunning = true;
  }

  /** While the application is in the background, the server announces calls by push messages. */
  disconnectWebRTCSocket() {
    this.isAppPaused = true;
    this.closeChannel();
  }

  reconnectWebRTCSocket() {
    this.isAppPaused = false;
    this.keepAlive();
  }

  logOut() {
    this.isLoggedOut = true;
    this.closeChannel();
  }

  override dispose() {
    this.closeChannel();
    super.dispose();
  }

  private keepAlive() {
    if (this.signalingChannel) this.sendHeartbeat();
    else if (this.isLoggedOut || this.isAppPaused || !sessionManager.isLoggedIn) return;
    else if (connectivityManager.hasConnectivity) this.connectToSignalingServer();
  }

  private closeChannel() {
    clearInterval(this.heartbeatTimer);
    this.isHeartbeatRunning = false;
    this.isProfileAwaited = false;
    const channel = this.signalingChannel;
    this.signalingChannel = null;
    channel?.close();
  }

  private sendHeartbeat() {
    this.signalingChannel?.send(JSON.stringify(MessageContainer.heartBeat(sessionManager.credentials).json));
  }

  private onMessageReceived(text: string) {
    try {
      const message = MessageContainer.fromJson(JSON.parse(text));
      void Utils.log(`Websocket received: ${message}`);
      if (message.action === 'nosession') this.authenticate().catch(Utils.logFailure);
    } catch (error) {
      Utils.logFailure(error);
    }
  }

  private async authenticate() {
    // The profile of a session that was taken up again may still be on its way.
    this.isProfileAwaited = !sessionManager.userProfile;
    if (this.isProfileAwaited || !(await Utils.verifyAndRefreshAccessToken())) return;
    const { userProfile, credentials } = sessionManager;
    if (!userProfile) return;
    const message = MessageContainer.authenticate(userProfile, credentials);
    this.signalingChannel?.send(JSON.stringify(message.json));
    void Utils.log(`Websocket sent: ${message}`);
  }
}

register(WebRTCController, () => new WebRTCController());
