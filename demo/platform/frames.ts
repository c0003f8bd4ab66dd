/*
 * Checks the messages that arrive over the signalling connection and gives them types. A table
 * holds one shape for each kind of frame, and the exported types are derived from that table, so a
 * new entry there extends both the check and the types. `readFrame` builds the kind from the key
 * and the action, looks up its shape and returns the kind with the checked frame. Heartbeats have
 * a shape of their own outside the table.
 */
import {
  integer,
  like,
  Misfit,
  nullable,
  object,
  oneOf,
  optional,
  type Shape,
  type Shapes,
  text,
} from './shapes';

const id = like(/^\d+$/, 'an id in digits');

const common = {
  key: text,
  conferenceID: text,
  idChat: integer,
  issuer: object({ name: text, username: text, imgurl: text }),
  receiver: object({ username: text }),
};

/**
 * Taken from what the shapes return, so that the type cannot drift away from the check.
 */
type Common = { [K in keyof typeof common]: ReturnType<(typeof common)[K]> };

/**
 * Adds the fields of one kind to the common ones. The cast is needed because the compiler does not
 * see that the spread of a generic object covers all keys of `Common & V`.
 */
const frame = <V extends object>(fields: Shapes<V>) => object({ ...common, ...fields } as Shapes<Common & V>);
const action = text;
const description = (type: 'offer' | 'answer') => object({ type: oneOf(type), sdp: text });

const aboutCall = frame({ action });

/** Everything that the application may send once its user is known, by key and action. */
const frames = {
  'videoconference/starting': aboutCall,
  'videoconference/starting_appointment': frame({
    action,
    message: object({ appointment: object({ idMedicAppont: id, executionPeriod: integer }) }),
  }),
  'videoconference/starting_cancel': aboutCall,
  'videoconference/accepted': aboutCall,
  'videoconference/rejected': aboutCall,
  'videoconference/hangingup': aboutCall,
  'videoconference/video_pause': aboutCall,
  'videoconference/video_start': aboutCall,
  'core/offer': frame({ action, sdp: description('offer') }),
  'core/answer': frame({ action, sdp: description('answer') }),
  'core/candidate': frame({
    action,
    candidate: object({ candidate: text, sdpMid: text, sdpMLineIndex: integer }),
  }),
  'chatconference/get_messages': frame({
    action,
    actionParameters: object({ numResults: integer, idChatMessage: optional(integer) }),
  }),
  'chatconference/send_message': frame({
    action,
    message: object({ content: text, type: oneOf('chatconference') }),
  }),
  'chatconference/set_readed': frame({ action, actionParameters: object({ idChatMessage: integer }) }),
  fileshare: frame({
    message: object({
      content: object({
        type: oneOf('sendFileUrl'),
        sender: object({ name: text, imgUrl: text }),
        fileUrl: nullable(text),
        filename: text,
        fileId: id,
        idAttachment: id,
        idChatMessage: id,
      }),
    }),
  }),
} satisfies Record<string, Shape<Common>>;

export type Frames = { [Kind in keyof typeof frames]: ReturnType<(typeof frames)[Kind]> };
export type FrameKind = keyof Frames;
/**
 * Indexing the mapped type with its own keys makes a union with one member for each kind, so a
 * test of `kind` also narrows `frame`.
 */
export type ReadFrame = { [Kind in FrameKind]: { kind: Kind; frame: Frames[Kind] } }[FrameKind];

/**
 * A heartbeat lacks most of the common fields, such as `idChat` and `receiver`, and would not fit
 * a shape made by `frame`.
 */
export const readHeartbeat = object({ key: oneOf('hb'), issuer: object({ username: text }) });

export function readFrame(sent: Record<string, unknown>): ReadFrame {
  // With an action the kind has two parts, as in "core/offer"; without one the key stands alone,
  // as in "fileshare".
  const kind = sent.action === undefined ? String(sent.key) : `${sent.key}/${sent.action}`;
  // `Object.hasOwn` ignores inherited names: a key such as "toString" is refused here and not
  // taken for a shape.
  if (!Object.hasOwn(frames, kind)) throw new Misfit(`there is no frame "${kind}"`);
  // The compiler cannot connect the kind with the result of its shape, hence the cast; the lookup
  // by the same `kind` is what makes the pair fit.
  return { kind, frame: frames[kind as FrameKind](sent) } as ReadFrame;
}
