import { anything, type Codec, integer, oneOf, optional, record, text, withDefault } from './record';

/** Whether a contact is there, by the server's code. */
export const ContactState = {
  noStatus: 0,
  onLine: 7,
  offLine: 8,
  busy: 9,
  onlineUnsupportedDevice: 10,
  away: 11,
} as const;
export type ContactState = (typeof ContactState)[keyof typeof ContactState];

const knownState = oneOf(ContactState);
/** A code from a later version tells nothing: the contact can still be called. */
const contactState: Codec<ContactState> = {
  ...knownState,
  read: (json) =>
    Object.values<unknown>(ContactState).includes(json) ? knownState.read(json) : ContactState.noStatus,
};

/** Somebody with whom the signed-in person may chat and speak. */
export class ContactModel extends record({
  /** The picture's path as the server shares it: "rest/ImageManager/Entity/7". Empty without a picture. */
  imgUrl: withDefault(text, ''),
  name: text,
  username: text,
  state: withDefault(contactState, ContactState.noStatus),
  idEntity: withDefault(integer, 0),
  lastContact: optional(text),
  /** True for a patient; the server is not strict about it. */
  isPatient: withDefault(anything, false),
  /** The conversation with this contact. */
  idChat: integer,
  unreadMessages: withDefault(integer, 0),
  /** When the contact was last seen, in the server's words. */
  lastOnlineString: optional(text),
  lastMessage: optional(text),
}) {
  /** A call reaches this contact. */
  get isReachable() {
    return this.state === ContactState.onLine || this.state === ContactState.away;
  }

  /** Where signed-in people find the picture; null without one. */
  get picturePath() {
    return this.imgUrl ? this.imgUrl.replace(/^\/?rest\/(Ws)?/, '/rest/Ws') : null;
  }
}
