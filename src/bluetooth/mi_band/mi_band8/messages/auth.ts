/*
 * Describes the messages of the login, each field by its number and type. Auth gathers the nonces
 * and the later steps, so one message type serves the whole exchange.
 */
import { bytes, float, message, string, uint32 } from './message';

export const PhoneNonce = message('PhoneNonce', {
  nonce: [1, bytes],
});

export const WatchNonce = message('WatchNonce', {
  nonce: [1, bytes],
  hmac: [2, bytes],
});

export const AuthStep3 = message('AuthStep3', {
  encryptedNonces: [1, bytes],
  encryptedDeviceInfo: [2, bytes],
});

export const AuthStep4 = message('AuthStep4', {
  unknown1: [1, uint32],
  unknown2: [2, uint32],
});

/**
 * The parts must be declared above, since message receives them as values at once.
 */
export const Auth = message('Auth', {
  userId: [7, string],
  status: [8, uint32],
  phoneNonce: [30, PhoneNonce],
  watchNonce: [31, WatchNonce],
  authStep3: [32, AuthStep3],
  authStep4: [33, AuthStep4],
});

export const AuthDeviceInfo = message('AuthDeviceInfo', {
  unknown1: [1, uint32],
  phoneApiLevel: [2, float],
  phoneName: [3, string],
  unknown3: [4, uint32],
  region: [5, string],
});
