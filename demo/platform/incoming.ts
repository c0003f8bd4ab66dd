/*
 * Reads a request into one plain record for the routes: method, path, headers of interest, query
 * and body. Form fields and query parameters go through `once`, JSON is parsed, and input that
 * cannot be read without doubt ends in a `Refusal`. The `id` stays undefined here, because it is
 * known only after a route has been found.
 */
import type { Context } from 'hono';
import { Refusal } from './refusal';
import type { Incoming } from './route';

function once(pairs: URLSearchParams) {
  const fields: Record<string, unknown> = {};
  for (const [key, value] of pairs) {
    // A repeated name is refused, because otherwise the last value would silently replace the
    // first.
    if (Object.hasOwn(fields, key)) throw new Refusal(400, `"${key}" was sent twice`);
    fields[key] = value;
  }
  return fields;
}

function parseBody(body: string, contentType: string | undefined): Record<string, unknown> {
  // This has to come before the content type is looked at: a request without a body, such as a
  // plain GET, often has none and would be refused with 415.
  if (body === '') return {};
  if (contentType === 'application/x-www-form-urlencoded') return once(new URLSearchParams(body));
  if (contentType !== 'application/json') throw new Refusal(415, 'the body has no known content type');
  try {
    const parsed = JSON.parse(body);
    // `typeof` also says "object" for null and for arrays, so both are ruled out separately.
    if (typeof parsed === 'object' && parsed !== null && !Array.isArray(parsed)) return parsed;
  } catch {
    // Refused below, like JSON that is no object.
  }
  throw new Refusal(400, 'the body is not a JSON object');
}

/** The request's own words, with the path as the instance knows it. */
export async function readIncoming(context: Context, path: string): Promise<Incoming> {
  // Parameters are cut off before the comparison: "Application/JSON; charset=utf-8" becomes
  // "application/json".
  const contentType = context.req.header('content-type')?.replace(/;.*/, '').trim().toLowerCase();
  return {
    method: context.req.method,
    path,
    id: undefined,
    authorization: context.req.header('authorization'),
    contentType,
    query: once(new URL(context.req.url).searchParams),
    body: parseBody(await context.req.text(), contentType),
  };
}
