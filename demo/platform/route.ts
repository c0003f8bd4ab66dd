import type { Account } from '../data/account';
import type { PlatformData } from '../data/platform_data';
import type { Captchas } from './captcha';
import { Refusal } from './refusal';
import { like, Misfit, object, oneOf, optional, type Shape, type Shapes, text } from './shapes';
import type { Signaling } from './signaling';
import type { Tokens } from './tokens';

/** A request as it arrived, before anything about it is believed. */
export interface Incoming {
  method: string;
  path: string;
  /** The part of the path that the route leaves open. */
  id: string | undefined;
  authorization: string | undefined;
  contentType: string | undefined;
  query: Record<string, unknown>;
  body: Record<string, unknown>;
}

export interface Instance {
  data: PlatformData;
  tokens: Tokens;
  captchas: Captchas;
  signaling: Signaling;
}

export interface Route {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  /** Below the instance's address; a last segment ":id" stands for an integer, ":code" for any text. */
  path: string;
  /** The answer as a value to send as JSON, as a `Response`, or as nothing at all. */
  answer(request: Incoming, instance: Instance): unknown;
}

interface Call<F> extends Instance {
  fields: F;
  /** The open part of the path; NaN for a route without one. */
  id: number;
}

interface Session {
  /** The open part of the path as it stands; empty for a route without one. */
  code: string;
  account: Account;
  profile: string;
  idInstitution: number;
}

interface Options {
  /** How the body is written; a form without it. */
  body?: 'json';
  /** Also answers before the user has chosen a profile. */
  withoutProfile?: true;
  /** What is shown as a picture is asked for without it. */
  canLackTimeZone?: true;
}

const timeZone: Shape<string> = (value) => {
  const name = text(value);
  try {
    new Intl.DateTimeFormat('en', { timeZone: name });
  } catch {
    throw new Misfit('is not the name of a time zone');
  }
  return name;
};

/** What the application says about its session with every request. */
interface SessionFields {
  profile: string;
  idInstitution: string;
  language: string;
  timezone: string;
}

const withSession = <F>(fields: Shapes<F>) =>
  ({
    ...fields,
    profile: text,
    idInstitution: like(/^\[\d+\]$/, 'an institution id in square brackets'),
    language: oneOf('en', 'pt', 'it', 'nl'),
    timezone: timeZone,
  }) as Shapes<F & SessionFields>;

function read<F extends object>(request: Incoming, fields: Shapes<F>, body?: 'json'): F {
  const hasBody = request.method === 'POST' || request.method === 'PUT';
  const wanted = body === 'json' ? 'application/json' : 'application/x-www-form-urlencoded';
  if (hasBody && request.contentType !== wanted) throw new Refusal(415, `the body is not ${wanted}`);
  try {
    object({})(hasBody ? request.query : request.body);
    return object(fields)(hasBody ? request.body : request.query);
  } catch (error) {
    if (error instanceof Misfit) throw new Refusal(400, error.message);
    throw error;
  }
}

type Method = Route['method'];

/** A path of the token service: no access token, and its own fields only. */
export const open = <F extends object>(
  method: Method,
  path: string,
  fields: Shapes<F>,
  answer: (call: Call<F>) => unknown,
): Route => ({
  method,
  path,
  answer(request, instance) {
    if (request.authorization !== undefined) throw new Refusal(400, 'this path takes no access token');
    return answer({ ...instance, id: Number(request.id), fields: read(request, fields) });
  },
});

/** A path also for people who are not signed in: they send an empty token and the fields of an empty session. */
export const signedOut = <F extends object>(
  method: Method,
  path: string,
  fields: Shapes<F>,
  answer: (call: Call<F>) => unknown,
  { body }: Pick<Options, 'body'> = {},
): Route => ({
  method,
  path,
  answer(request, instance) {
    if (request.authorization) accountOf(request, instance);
    return answer({ ...instance, id: Number(request.id), fields: read(request, withSession(fields), body) });
  },
});

/** A path for signed-in users, who say with each request for which profile and institution they act. */
export const signedIn = <F extends object>(
  method: Method,
  path: string,
  fields: Shapes<F>,
  answer: (call: Call<F> & Session) => unknown,
  { body, withoutProfile, canLackTimeZone }: Options = {},
): Route => ({
  method,
  path,
  answer(request, instance) {
    const account = accountOf(request, instance);
    const shapes = withSession(fields);
    if (canLackTimeZone) Object.assign(shapes, { timezone: optional(timeZone) });
    const values = read(request, shapes, body);
    const { profile } = values;
    const idInstitution = Number(values.idInstitution.slice(1, -1));
    const unchosen = withoutProfile && profile === '' && idInstitution === 0;
    if (!unchosen) checkProfile(account, profile, idInstitution);
    const own = Object.entries(values).filter(([key]) => Object.hasOwn(fields, key));
    const call = { ...instance, id: Number(request.id), fields: Object.fromEntries(own) as F };
    return answer({ ...call, code: request.id ?? '', account, profile, idInstitution });
  },
});

/** A picture: the token alone opens it. */
export const picture = <F extends object>(
  path: string,
  fields: Shapes<F>,
  answer: (call: Call<F>) => unknown,
): Route => ({
  method: 'GET',
  path,
  answer(request, instance) {
    accountOf(request, instance);
    return answer({ ...instance, id: Number(request.id), fields: read(request, fields) });
  },
});

function accountOf(request: Incoming, { data, tokens }: Instance) {
  const account = data.account(tokens.verify(request.authorization))!;
  if (account.forbidden.some((start) => request.path.startsWith(start))) {
    throw new Refusal(403, `${account.username} has no right to this`);
  }
  return account;
}

function checkProfile(account: Account, profile: string, idInstitution: number) {
  const institutions = account.person.institutions[profile];
  if (!institutions) throw new Refusal(403, `${account.username} has no profile "${profile}"`);
  const withoutAny = institutions.length === 0 && idInstitution === 0;
  if (!withoutAny && !account.isIn(profile, idInstitution)) {
    throw new Refusal(403, `${account.username} is not in institution ${idInstitution} as "${profile}"`);
  }
}
