import { platform } from '@/platform/platform';
import type { PushMessage } from '@/platform/push/push_messaging';
import * as Utils from '@/utils/logging';
import { contentOf, type PushContent } from './push_content';

// The service worker and the pages tell each other here what they know of announced calls.

/** The latest that rings: its message as JSON text, and when that came. */
const ringingKey = 'ringingCall';
/** When the latest calls have ended, as JSON text, by conference. */
const endedKey = 'endedCalls';

/** So long a phone rings. */
const ringingMs = 60_000;
/** Messages overtake each other on their way, and so long one can still announce a call that is over. */
const endedMs = 90_000;

interface RingingCall {
  data: PushMessage['data'];
  arrivedAt: number;
}

/** How the server names a call; null where it doesn't. */
export const conferenceOf = ({ conferenceID }: PushContent) =>
  typeof conferenceID === 'string' && conferenceID !== '' ? conferenceID : null;

/** Whoever doesn't name a call means the one that rings. */
export const isSameCall = (one: string | null, other: string | null) =>
  one === null || other === null || one === other;

/** A phone without any room rings all the same. */
const keep = (key: string, value: object | null) =>
  platform.preferences.set(key, JSON.stringify(value)).catch(Utils.logFailure);

const kept = <T>(key: string) => JSON.parse(platform.preferences.get<string>(key) ?? 'null') as T | null;

const conferenceIn = (data: PushMessage['data']) => conferenceOf(contentOf({ data }) ?? {});

const endedCalls = () => kept<Record<string, number>>(endedKey) ?? {};

export const noteRingingCall = ({ data }: PushMessage) =>
  keep(ringingKey, { data, arrivedAt: Date.now() } satisfies RingingCall);

/** It was given up, declined or answered. */
export async function noteCallEnd(conference: string | null) {
  const ringing = kept<RingingCall>(ringingKey);
  const ringingConference = ringing && conferenceIn(ringing.data);
  if (ringing && isSameCall(conference, ringingConference)) await keep(ringingKey, null);
  const ended = conference ?? ringingConference;
  if (ended === null) return;
  const young = Object.entries(endedCalls()).filter(([, endedAt]) => Date.now() - endedAt < endedMs);
  await keep(endedKey, { ...Object.fromEntries(young), [ended]: Date.now() });
}

export function hasCallEnded(conference: string | null): boolean {
  const endedAt = conference === null ? undefined : endedCalls()[conference];
  return endedAt !== undefined && Date.now() - endedAt < endedMs;
}

/** The message of the call for which the phone rings now. */
export function ringingCall(): PushMessage | null {
  const ringing = kept<RingingCall>(ringingKey);
  return ringing && Date.now() - ringing.arrivedAt < ringingMs ? { data: ringing.data } : null;
}

/** Whether the phone rings for this call now. */
export function doesRing(conference: string | null): boolean {
  const ringing = ringingCall();
  return ringing !== null && isSameCall(conference, conferenceIn(ringing.data));
}

/** An end that concerns another call silences nothing. */
export const doesAnotherRing = (conference: string | null) => ringingCall() !== null && !doesRing(conference);
