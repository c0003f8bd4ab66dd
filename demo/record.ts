/** A request as the platform saw it. Secrets among its fields are masked. */
export interface Received {
  time: string;
  instance: string;
  method: string;
  path: string;
  user: string | null;
  /** Of a long text only the beginning. */
  fields: Record<string, unknown>;
  /** The status of the answer; null until there is one, and for good when the connection was dropped. */
  status: number | null;
  /** Why it was refused; null when it was not. */
  refusal: string | null;
}

/** A frame that arrived on the signalling socket. */
export interface Frame {
  time: string;
  instance: string;
  /** Who signed in on this socket. */
  user: string | null;
  frame: Record<string, unknown>;
  refusal: string | null;
}

const secrets = /^(password|currentPassword|newPassword|refresh_token|token|accessToken|gRecaptchaResponse)$/;

export const masked = (fields: Record<string, unknown>) =>
  Object.fromEntries(
    Object.entries(fields).map(([key, value]) => [key, secrets.test(key) ? '•••' : shortened(value)]),
  );

/** Every open desk reads the whole record again and again: one photograph in it would be too much for that. */
const mostLetters = 10_000;

function shortened(value: unknown): unknown {
  if (typeof value === 'string' && value.length > mostLetters) return `${value.slice(0, mostLetters)}…`;
  if (Array.isArray(value)) return value.map(shortened);
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(Object.entries(value).map(([key, part]) => [key, shortened(part)]));
}

export const frameLine = ({ time, instance, user, refusal }: Frame) =>
  `${time.slice(11, 19)} ${instance} refused a signalling frame of ${user ?? 'nobody'}: ${refusal}`;

export const line = ({ time, instance, method, path, user, status, refusal }: Received) =>
  `${time.slice(11, 19)} ${instance} refused ${method} ${path} of ${user ?? 'nobody'} with ${status}: ${refusal}`;
