import type { HttpResponse } from '@/platform/http/http_transport';

/** After these, an earlier answer would be a wrong one. */
const lastWords = [400, 401, 403, 409];

/** Whether an earlier answer can stand in for one with this status; -1 is none at all. */
export const isReplaceable = (status: number) =>
  status === -1 || (status >= 400 && !lastWords.includes(status));

const maxBytes = 7_340_032;
const maxResponseBytes = 512_000;

export interface KeptResponse extends HttpResponse {
  /** By the page's own clock, which nobody sets back. */
  requestedAt: number;
}

/** The latest answers in memory; the ones not used for longest leave first. */
export class ResponseCache {
  private readonly responses = new Map<string, KeptResponse>();
  private bytes = 0;

  get(url: string): KeptResponse | undefined {
    const found = this.responses.get(url);
    if (found) {
      this.responses.delete(url);
      this.responses.set(url, found);
    }
    return found;
  }

  store(url: string, response: KeptResponse) {
    this.remove(url);
    if (response.body.length > maxResponseBytes) return;
    this.responses.set(url, response);
    this.bytes += response.body.length;
    for (const oldest of this.responses.keys()) {
      if (this.bytes <= maxBytes) break;
      this.remove(oldest);
    }
  }

  private remove(url: string) {
    this.bytes -= this.responses.get(url)?.body.length ?? 0;
    this.responses.delete(url);
  }
}
