import type { ContactModel } from './contact.model';
import type { CredentialsModel } from './credentials.model';
import { anything, integer, mapOf, nested, omittable, record, secret, text } from './record';
import type { SentAttachment } from './sent_attachment.model';
import type { TaskModel } from './task.model';
import type { UserProfileModel } from './user_profile.model';

/** Who sends a frame, or who is to get it. */
export class MessageContainerEntity extends record({
  name: omittable(text),
  username: omittable(text),
  camControl: omittable(text),
  imgurl: omittable(text),
}) {}

class MessageContainerAuthentication extends record({
  username: omittable(text),
  accessToken: secret(omittable(text)),
  name: omittable(text),
  /** The profile code. */
  role: omittable(text),
  imgUrl: omittable(text),
}) {}

class MessageContainerSdp extends record({ type: omittable(text), sdp: omittable(text) }) {}

class MessageContainerCandidate extends record({
  candidate: omittable(text),
  sdpMid: omittable(text),
  sdpMLineIndex: omittable(integer),
}) {}

/** Who speaks with whom: what every frame about a call or a chat says. */
export interface Parties {
  profile: UserProfileModel;
  credentials: CredentialsModel;
  contact: ContactModel;
}

/** How many messages the server sends at once. */
export const chatPageSize = 20;

/** The server shows the picture to others under another path. */
const sharedImage = ({ imgUrl }: UserProfileModel) => imgUrl.replace('/rest/Ws', 'rest/');

/** A frame of the signalling, for calls and chats. The server's push messages about calls carry the same. */
export class MessageContainer extends record({
  /** The server names the conference of each call. */
  conferenceID: omittable(text),
  action: omittable(text),
  key: omittable(text),
  idChat: omittable(integer),
  issuer: omittable(nested(() => MessageContainerEntity)),
  receiver: omittable(nested(() => MessageContainerEntity)),
  authentication: omittable(nested(() => MessageContainerAuthentication)),
  sdp: omittable(nested(() => MessageContainerSdp)),
  candidate: omittable(nested(() => MessageContainerCandidate)),
  message: omittable(anything),
  streamId: omittable(text),
  actionParameters: omittable(mapOf(anything)),
  /** Only the server dates a frame. */
  date: omittable(text),
  idChatMessage: omittable(integer),
}) {
  /** Says who is at the other end of a new connection. */
  static authenticate(profile: UserProfileModel, credentials: CredentialsModel) {
    const { username, accessToken, profile: role } = credentials;
    const { name } = profile;
    const image = sharedImage(profile);
    return new MessageContainer({
      action: 'authentication',
      key: 'videoconference',
      issuer: new MessageContainerEntity({ name, username, camControl: 'false', imgurl: image }),
      authentication: new MessageContainerAuthentication({
        ...{ username, accessToken, name, role },
        imgUrl: image,
      }),
    });
  }

  static heartBeat({ username }: CredentialsModel) {
    return new MessageContainer({ key: 'hb', issuer: new MessageContainerEntity({ username }) });
  }

  static starting = (parties: Parties) => aboutCall('starting', parties, '');

  static startingAppointment(parties: Parties, { taskExecution }: TaskModel) {
    const { id, executionPeriod } = taskExecution;
    const message = { appointment: { idMedicAppont: String(id), executionPeriod } };
    return aboutCall('starting_appointment', parties, '').copyWith({ message });
  }

  static accepted = (parties: Parties, conferenceID: string) => aboutCall('accepted', parties, conferenceID);
  static rejected = (parties: Parties, conferenceID: string) => aboutCall('rejected', parties, conferenceID);
  static pauseVideo = (parties: Parties, conferenceID: string) =>
    aboutCall('video_pause', parties, conferenceID);
  static startVideo = (parties: Parties, conferenceID: string) =>
    aboutCall('video_start', parties, conferenceID);
  static disconnect = (parties: Parties, conferenceID: string) =>
    aboutCall('hangingup', parties, conferenceID);
  /** The server may not have named the conference yet. */
  static cancelStart = (parties: Parties, conferenceID = '') =>
    aboutCall('starting_cancel', parties, conferenceID);

  static offer = (parties: Parties, conferenceID: string, offer: RTCSessionDescriptionInit) =>
    betweenPhones('offer', parties, conferenceID).copyWith({ sdp: sdpOf(offer) });

  static answer = (parties: Parties, conferenceID: string, answer: RTCSessionDescriptionInit) =>
    betweenPhones('answer', parties, conferenceID).copyWith({ sdp: sdpOf(answer) });

  static candidate(parties: Parties, conferenceID: string, local: RTCIceCandidate) {
    const { candidate, sdpMid, sdpMLineIndex } = local;
    return betweenPhones('candidate', parties, conferenceID).copyWith({
      candidate: new MessageContainerCandidate({ candidate, sdpMid, sdpMLineIndex }),
    });
  }

  /** The newest messages, or those before the given one. */
  static getMessages = (parties: Parties, idChatMessage?: number) =>
    aboutChat('get_messages', parties).copyWith({
      actionParameters: {
        numResults: chatPageSize,
        ...(idChatMessage === undefined ? {} : { idChatMessage }),
      },
    });

  static sendMessage = (parties: Parties, content: string) =>
    aboutChat('send_message', parties).copyWith({ message: { content, type: 'chatconference' } });

  static setRead = (parties: Parties, idChatMessage: number) =>
    aboutChat('set_readed', parties).copyWith({ actionParameters: { idChatMessage } });

  /** Announces a file that the server has already. */
  static sendFileUrl(parties: Parties, { url, id, idChatMessage }: SentAttachment, filename: string) {
    const { name, imgUrl } = parties.profile;
    const content = {
      type: 'sendFileUrl',
      sender: { name, imgUrl },
      fileUrl: url,
      filename,
      fileId: id,
      idAttachment: id,
      idChatMessage,
    };
    return new MessageContainer({
      key: 'fileshare',
      conferenceID: '',
      message: { content },
      ...setIssuerAndReceiver(parties),
    });
  }

  /** For the log: what the frame carries is nobody else's. */
  override toString() {
    return `{ key: ${this.key}, action: ${this.action} }`;
  }
}

const setIssuerAndReceiver = ({ profile, credentials, contact }: Parties) => ({
  idChat: contact.idChat,
  issuer: new MessageContainerEntity({
    name: profile.name,
    username: credentials.username,
    imgurl: sharedImage(profile),
  }),
  receiver: new MessageContainerEntity({ username: contact.username }),
});

const frameOf = (key: string) => (action: string, parties: Parties, conferenceID: string) =>
  new MessageContainer({ conferenceID, action, key, ...setIssuerAndReceiver(parties) });

const aboutCall = frameOf('videoconference');
/** The server only passes these on. */
const betweenPhones = frameOf('core');
const aboutChat = (action: string, parties: Parties) => frameOf('chatconference')(action, parties, '');

const sdpOf = ({ type, sdp }: RTCSessionDescriptionInit) => new MessageContainerSdp({ type, sdp });
