export enum CallState {
  idle = 'idle',
  /** The other phone rings, as far as we know. */
  ringing = 'ringing',
  rejected = 'rejected',
  inCall = 'inCall',
  /** The other one has ended the call, or the connection was lost. */
  hangedUp = 'hangedUp',
  notAnswered = 'notAnswered',
  incomingCall = 'incomingCall',
  /** The other one isn't in the application, and was told of the call. */
  remoteNotified = 'remoteNotified',
}

/** The other one can still answer. */
export const isWaiting = (state: CallState) =>
  state === CallState.ringing || state === CallState.remoteNotified;

/** Somebody waits for an answer, or speaks. */
export const isActive = (state: CallState) =>
  [CallState.ringing, CallState.inCall, CallState.incomingCall].includes(state);

/** Both can still speak with each other in this call. */
export const isOpen = (state: CallState) => isActive(state) || isWaiting(state);
