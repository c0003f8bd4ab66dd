import { connectivityManager } from '@/core/connectivity/connectivity_manager';
import { BaseController } from '@/core/domain/base_controller';
import { register } from '@/core/injection/get_it';
import { sessionLifecycle } from '@/core/listeners/lifecycle.listener';
import { rootNavigator } from '@/core/navigation/navigator';
import type { RouteEntry } from '@/core/navigation/route_entry';
import type { PushContent } from '@/core/push/push_content';
import { missedCalls, resumedCalls, takePendingCall } from '@/core/push/push_messages';
import { sessionManager } from '@/core/session/session_manager';
import { ContactModel } from '@/models/contact.model';
import { MessageContainer, type Parties } from '@/models/message_container.model';
import type { TaskModel } from '@/models/task.model';
import { platform } from '@/platform/platform';
import { EventStream } from '@/utils/event_stream';
import * as Utils from '@/utils/utils';
import { CallMedia } from './call_media';
import type { CallPrompts } from './call_prompts';
import { CallState, isActive, isWaiting } from './call_state';
import { Heartbeat, SignalingConnection } from './signaling_connection';

const chatActions = ['get_messages', 'send_message'];
/** The server has given up a call. */
const missedActions = ['starting_canceled', 'not_answered'];

/** The person's calls, over the one connection that chats use too. */
export class WebRTCController extends BaseController {
  callState = CallState.idle;
  /** Who calls or is called. */
  contact: ContactModel | null = null;
  /** Counted while both are connected. */
  callDurationSeconds = 0;
  /** Brought by the call's screen. */
  prompts: CallPrompts | null = null;
  /** Somebody picks a file for a chat: the application is behind the phone's picker then, but not left. */
  isPickingFile = false;
  media = this.newMedia({ videoPaused: true });
  /** The frames that belong to chats. */
  readonly chatStream = new EventStream<MessageContainer>();
  /** The connection was opened anew: chats have missed something. */
  readonly reconnected = new EventStream<void>();

  private readonly connection = new SignalingConnection({
    onOpened: () => this.reconnected.add(),
    onFrame: (frame) => this.onMessageReceived(frame),
    onLost: () => this.onConnectionLost(),
  });
  private conferenceId: string | null = null;
  /** The appointment for which the person has called. */
  private task: TaskModel | null = null;
  private isIncomingAppointment = false;
  private callScreen: RouteEntry | null = null;
  private durationTimer: ReturnType<typeof setInterval> | undefined;

  constructor() {
    super();
    this.endWithThis(sessionManager.onLogOut(() => this.logOut()));
    this.endWithThis(sessionManager.profileSwitched.listen(() => this.connectToSignalingServer()));
    this.endWithThis(sessionManager.userUpdatedStream.listen(() => this.connection.onProfileLoaded()));
    this.endWithThis(
      connectivityManager.connectivityChangedStream.listen((isConnected) => {
        if (isConnected) this.connection.keepAlive();
        else this.endLostCall();
      }),
    );
    this.endWithThis(
      sessionLifecycle.listen((state) => {
        if (state === 'resumed') this.reconnectWebRTCSocket();
        else if (!this.isPickingFile) this.disconnectWebRTCSocket();
      }),
    );
    this.endWithThis(resumedCalls.listen(() => this.takePendingCall()));
    this.endWithThis(
      missedCalls.listen((call) => this.takePushed(call, (frame) => this.onMissedCall(frame))),
    );
  }

  // The connection

  get isLoggedOut() {
    return this.connection.isLoggedOut;
  }

  connectToSignalingServer() {
    // A call whose notification has opened the application may ring already.
    if (this.connection.isOpen) this.interrupt();
    this.connection.connect();
  }

  /** While the application is in the background, the server announces calls by push messages. */
  disconnectWebRTCSocket() {
    this.interrupt();
    this.connection.isAppPaused = true;
    this.connection.close();
  }

  reconnectWebRTCSocket() {
    this.connection.isAppPaused = false;
    this.connection.keepAlive();
    this.takePendingCall();
  }

  logOut() {
    this.hangUp();
    this.connection.isLoggedOut = true;
    this.connection.close();
    this.contact = null;
  }

  override dispose() {
    this.endCall(CallState.idle);
    this.connection.close();
    super.dispose();
  }

  /** Says something to the contact, in a call or a chat. Throws when it can't be said. */
  send(contact: ContactModel, build: (parties: Parties) => MessageContainer) {
    const { userProfile: profile, credentials } = sessionManager;
    if (!profile) throw new Error('The profile of the signed-in person is not known yet');
    this.connection.send(build({ profile, credentials, contact }));
  }

  // What the person does

  /** Rings at the contact's. A call that is under way goes on. */
  startCall(contact: ContactModel, video: boolean, task: TaskModel | null = null) {
    if (isActive(this.callState)) return;
    this.begin(contact, { videoPaused: !video });
    this.task = task;
    this.setCallState(CallState.ringing);
    try {
      this.send(contact, (parties) =>
        task ? MessageContainer.startingAppointment(parties, task) : MessageContainer.starting(parties),
      );
    } catch (error) {
      Utils.logFailure(error);
      this.endCall(CallState.hangedUp);
    }
  }

  async acceptCall(video: boolean) {
    if (this.callState !== CallState.incomingCall) return;
    const media = this.newMedia({ videoPaused: !video });
    this.media = media;
    this.setCallState(CallState.inCall);
    if (await this.prompts?.getVideoCallPermission()) await this.openMedia(MessageContainer.accepted);
    else if (media === this.media) this.leaveCall();
  }

  rejectCall() {
    if (this.callState !== CallState.incomingCall) return;
    this.tell(MessageContainer.rejected);
    this.endCall(CallState.idle);
  }

  hangUp() {
    this.tellEnd();
    if (this.callState !== CallState.idle) this.endCall(CallState.idle);
  }

  /** Ends a call for another reason than the person's wish: its screen says so. */
  private interrupt() {
    this.tellEnd();
    if (isActive(this.callState)) this.endCall(CallState.hangedUp);
  }

  private tellEnd() {
    const { callState, conferenceId } = this;
    if (callState === CallState.inCall) this.tell(MessageContainer.disconnect);
    if (isWaiting(callState)) {
      this.tell((parties) => MessageContainer.cancelStart(parties, conferenceId ?? ''));
    }
  }

  /** Ends the call, and shows what lies below its screen. */
  leaveCall() {
    this.hangUp();
    this.closeCallScreen();
  }

  // The call's screen

  get isInCall() {
    return this.callState === CallState.inCall;
  }

  get isCallScreenOpen() {
    const top = rootNavigator.entries.findLast(({ dialog }) => !dialog);
    return this.callScreen !== null && top === this.callScreen;
  }

  /** Minutes and seconds; an hour has 60 minutes more. */
  get callDurationString() {
    const two = (value: number) => String(value).padStart(2, '0');
    return `${two(Math.floor(this.callDurationSeconds / 60))}:${two(this.callDurationSeconds % 60)}`;
  }

  /** A notification has opened the call before the person has proved who they are: nothing else shows until then. */
  get isLocked() {
    return sessionManager.openedFromCallPush && sessionManager.hasFastLogin;
  }

  /** Brings the call to the front, whatever was opened over it. */
  returnToCallScreen() {
    this.callScreen?.close();
    rootNavigator.pushNamed('/call_screen').catch(Utils.logFailure);
  }

  /** The screen tells which one it is, once it is there; the call may be over by then. */
  keepCallScreen(callScreen: RouteEntry) {
    this.callScreen = callScreen;
    this.notifyListeners();
    if (this.callState === CallState.idle) this.closeCallScreen();
  }

  closeCallScreen() {
    Utils.popVideoCallScreen(this.callScreen ?? undefined).catch(Utils.logFailure);
  }

  // Calls from others

  /** A call whose notification the person has tapped. */
  takePendingCall() {
    if (!sessionManager.isLoggedIn || this.connection.isAppPaused) return;
    const call = takePendingCall();
    if (call) this.takePushed(call, (frame) => this.handleStartingMessage(frame));
  }

  /** What a push message brings can't be relied on; whoever hands it over has other things to do. */
  private takePushed(call: PushContent, take: (frame: MessageContainer) => void) {
    try {
      take(MessageContainer.fromJson(call));
    } catch (error) {
      Utils.logFailure(error);
    }
  }

  handleStartingMessage(frame: MessageContainer) {
    if (isActive(this.callState)) return;
    const { conferenceID, issuer, idChat } = frame;
    const { name, username, imgurl } = issuer ?? {};
    if (idChat === null || !username) throw new Error(`The call doesn't say who calls: ${frame}`);
    const caller = new ContactModel({ name: name ?? '', username, imgUrl: imgurl ?? '', idChat });
    this.begin(caller, { videoPaused: true });
    this.conferenceId = conferenceID;
    this.isIncomingAppointment = frame.action === 'starting_appointment';
    this.setCallState(CallState.incomingCall);
    this.returnToCallScreen();
  }

  private onMissedCall(frame: MessageContainer) {
    if (this.callState !== CallState.incomingCall || !this.isOurs(frame)) return;
    this.endCall(frame.action === 'not_answered' ? CallState.notAnswered : CallState.hangedUp);
  }

  private onMessageReceived(frame: MessageContainer) {
    if (frame.key === 'fileshare' || chatActions.includes(frame.action ?? '')) {
      this.chatStream.add(frame);
    } else if (frame.action === 'starting' || frame.action === 'starting_appointment') {
      this.handleStartingMessage(frame);
    } else if ((isActive(this.callState) || isWaiting(this.callState)) && this.isOurs(frame)) {
      this.onCallFrame(frame).catch(Utils.logFailure);
    } else if (frame.action === 'accepted') {
      this.declineLateAnswer(frame);
    } else if (missedActions.includes(frame.action ?? '') && this.callState !== CallState.incomingCall) {
      // Its push message may have made the phone ring.
      platform.ringtone.stop().catch(Utils.logFailure);
    }
  }

  /** Somebody takes a call that was given up: they are not left waiting. */
  private declineLateAnswer({ issuer, idChat, conferenceID }: MessageContainer) {
    const { name, username } = issuer ?? {};
    if (!username || idChat === null || !conferenceID) return;
    const caller = new ContactModel({ name: name ?? '', username, imgUrl: '', idChat });
    this.send(caller, (parties) => MessageContainer.disconnect(parties, conferenceID));
  }

  /** What comes late, about a call that is over, must not end or connect the next one. */
  private isOurs({ conferenceID }: MessageContainer) {
    return !conferenceID || !this.conferenceId || conferenceID === this.conferenceId;
  }

  private async onCallFrame({ action, conferenceID, sdp, candidate, streamId }: MessageContainer) {
    const { media, callState } = this;
    const isRinging = callState === CallState.ringing;
    switch (action) {
      case 'pending':
        if (isRinging) this.conferenceId = conferenceID;
        return;
      case 'accepted':
        if (!isWaiting(callState)) return;
        this.conferenceId = conferenceID;
        // Until somebody answered there was nothing left to see.
        if (!isRinging) this.media = this.newMedia(media);
        this.setCallState(CallState.inCall);
        return this.openMedia();
      case 'rejected':
        return isWaiting(callState) ? this.endCall(CallState.rejected) : undefined;
      case 'hangedup':
      case 'disconnected':
        return this.endCall(CallState.hangedUp);
      case 'remotenotified':
        return isRinging ? this.endCall(CallState.remoteNotified) : undefined;
      case 'starting_canceled':
        return this.endUnanswered(CallState.idle);
      case 'not_answered':
        return this.endUnanswered(isWaiting(callState) ? CallState.notAnswered : CallState.idle);
      case 'offer':
        return media.takeOffer(sdp as RTCSessionDescriptionInit);
      case 'answer':
        return media.takeAnswer(sdp as RTCSessionDescriptionInit);
      case 'candidate':
        return media.takeCandidate({ ...candidate, candidate: candidate?.candidate ?? '' });
      case 'removed_stream':
        return media.remote.remove(streamId);
      case 'video_pause':
      case 'no_video':
      case 'video_start':
        media.remoteVideoPaused = action !== 'video_start';
        this.notifyListeners();
    }
  }

  // The road of a call

  private begin(contact: ContactModel, { videoPaused }: { videoPaused: boolean }) {
    this.contact = contact;
    this.conferenceId = null;
    this.task = null;
    this.isIncomingAppointment = false;
    this.callDurationSeconds = 0;
    this.media = this.newMedia({ videoPaused });
  }

  private newMedia({ videoPaused }: { videoPaused: boolean }) {
    const surroundings = {
      send: (build: Parameters<WebRTCController['tell']>[0]) => this.tell(build),
      onChange: () => this.notifyListeners(),
      onConnected: () => this.onMediaConnected(),
    };
    return new CallMedia(surroundings, videoPaused);
  }

  /** Camera and microphone open; whoever was called says so, whoever has called makes the offer. */
  private async openMedia(answer?: typeof MessageContainer.accepted) {
    const { media } = this;
    try {
      if (!(await media.open())) return;
      if (answer) this.tell(answer);
      else await media.offer();
    } catch (error) {
      Utils.logFailure(error);
      if (media !== this.media) return;
      this.leaveCall();
      this.prompts?.reportFailure();
    }
  }

  private onMediaConnected() {
    const { task, media } = this;
    if (!task || media.videoPaused) return;
    const record = async () => (await import('./appointment_call')).recordStart(task);
    record().catch(Utils.logFailure);
  }

  private setCallState(callState: CallState) {
    const wasInCall = this.isInCall;
    const isRinging = callState === CallState.incomingCall;
    if (isRinging !== (this.callState === CallState.incomingCall)) {
      (isRinging ? platform.ringtone.play() : platform.ringtone.stop()).catch(Utils.logFailure);
    }
    this.callState = callState;
    this.connection.setHeartbeat(isActive(callState) ? Heartbeat.calling : Heartbeat.usual);
    if (this.isInCall !== wasInCall) this.countCallDuration();
    this.notifyListeners();
  }

  private countCallDuration() {
    clearInterval(this.durationTimer);
    if (!this.isInCall) return;
    const start = Date.now();
    const count = () => {
      this.callDurationSeconds = 1 + Math.floor((Date.now() - start) / 1000);
      this.notifyListeners();
    };
    count();
    this.durationTimer = setInterval(count, 1000);
  }

  private endCall(callState: CallState) {
    const { task, isIncomingAppointment } = this;
    const wasConnected = this.media.release();
    if (!isWaiting(callState)) this.conferenceId = null;
    this.setCallState(callState);
    if (!wasConnected || !sessionManager.isLoggedIn) return;
    if (task) this.prompts?.askForAppointmentEnd(task);
    if (isIncomingAppointment) {
      const reload = async () => (await import('./appointment_call')).reloadTasks();
      reload().catch(Utils.logFailure);
    }
  }

  /** Nobody has taken the call. Where it rang here, there is nothing left to see. */
  private endUnanswered(callState: CallState) {
    this.endCall(callState);
    if (callState === CallState.idle) this.closeCallScreen();
  }

  private onConnectionLost() {
    if (!connectivityManager.hasConnectivity) this.endLostCall();
    else if (isActive(this.callState)) this.leaveCall();
  }

  /** The phone has no network: the screen says that the call has ended. */
  private endLostCall() {
    if (isActive(this.callState)) this.endCall(CallState.hangedUp);
  }

  /** Says something about the call to the other one. What can't be said doesn't hold up what happens here. */
  private tell(build: (parties: Parties, conferenceID: string) => MessageContainer) {
    const { contact, conferenceId } = this;
    try {
      if (contact) this.send(contact, (parties) => build(parties, conferenceId ?? ''));
    } catch (error) {
      Utils.logFailure(error);
    }
  }
}

register(WebRTCController, () => new WebRTCController());
