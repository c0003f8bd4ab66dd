export type ContentType = 'form' | 'json';
export type Parameters = Record<string, unknown>;

export const contentTypes: Record<ContentType, string> = {
  form: 'application/x-www-form-urlencoded;charset=utf-8',
  json: 'application/json',
};

/** A field without a value goes as its name alone. */
const formEncoded = (values: Parameters) =>
  Object.entries(values)
    .map(([key, value]) => {
      const field = new URLSearchParams([[key, String(value ?? '')]]).toString();
      return (value ?? null) === null ? field.slice(0, -1) : field;
    })
    .join('&');

export const encodeBody = (body: Parameters, contentType: ContentType) =>
  contentType === 'json' ? JSON.stringify(body) : formEncoded(body);

/** A path lies below the base address, whose own path stays; a whole address stands for itself. */
export function joinAddress(baseUrl: string, path: string, query: Parameters = {}): string {
  const isWhole = /^[a-z][a-z\d+.-]*:\/\//i.test(path);
  const address = isWhole ? path : `${baseUrl.replace(/\/$/, '')}/${path.replace(/^\//, '')}`;
  const parameters = formEncoded(query);
  if (!parameters) return address;
  return `${address}${address.includes('?') ? '&' : '?'}${parameters}`;
}

/** The session's token goes to the server platform itself, and to nobody else. */
export const isOwnServer = (url: string, apiUrl: string) =>
  URL.canParse(url) && URL.canParse(apiUrl) && new URL(url).origin === new URL(apiUrl).origin;

export function decodeBody(
  body: Uint8Array,
  mediaType: string,
  onInvalid: (error: unknown) => void,
): unknown {
  const text = new TextDecoder().decode(body);
  if (!/[/+]json\b/i.test(mediaType)) return text;
  if (text === '') return null;
  try {
    return JSON.parse(text);
  } catch (error) {
    onInvalid(error);
    return { message: text };
  }
}
