import type { Call, Reply } from './chain';

const hour = 3_600_000;
const largestEntry = 512_000;
const largestTotal = 7 * 1024 * 1024;

interface Entry {
  readonly reply: Reply;
  readonly freshUntil: number;
  /** Requested with a user's token: no other user may see it. */
  readonly isPersonal: boolean;
}

const timeOf = (text: string | null): number | undefined => {
  const time = text === null ? Number.NaN : Date.parse(text);
  return Number.isNaN(time) ? undefined : time;
};

/** Milliseconds for which the response is fresh. Zero or less: it has to be revalidated. */
function freshFor(headers: Headers, url: string, now: number): number {
  const control = headers.get('Cache-Control') ?? '';
  if (/\bno-cache\b/.test(control)) return 0;
  const age = Number(headers.get('Age') ?? 0) * 1000 || 0;
  const date = timeOf(headers.get('Date')) ?? now;
  const maxAge = /\bmax-age=(\d{1,10})\b/.exec(control)?.[1];
  if (maxAge !== undefined) return Number(maxAge) * 1000 - age;
  const expires = timeOf(headers.get('Expires'));
  if (expires !== undefined) return expires - date - age;
  const modified = timeOf(headers.get('Last-Modified'));
  return modified === undefined || url.includes('?') ? 0 : (date - modified) / 10 - age;
}

/** Caches responses in memory, as far as the broker allows it. The newest entry is last. */
export class HttpCache {
  readonly #entries = new Map<string, Entry>();
  #total = 0;
  #forgottenAt = Number.NEGATIVE_INFINITY;

  find(url: string): { readonly reply: Reply; readonly isFresh: boolean } | undefined {
    const entry = this.#entries.get(url);
    if (!entry) return undefined;
    const now = Date.now();
    if (now <= entry.freshUntil + hour) return { reply: entry.reply, isFresh: now < entry.freshUntil };
    this.remove(url);
    return undefined;
  }

  keep({ url, request, startedAt }: Call, reply: Reply): void {
    const isPersonal = request.bearer !== 'none';
    // A response that arrives after the sign-out still belongs to the previous user.
    if (isPersonal && startedAt <= this.#forgottenAt) return;
    this.remove(url);
    const control = reply.headers.get('Cache-Control') ?? '';
    const now = Date.now();
    const lifetime = freshFor(reply.headers, url, now);
    const canBeAskedAgain = reply.headers.has('ETag');
    if (/\bno-store\b/.test(control) || reply.size > largestEntry || (lifetime <= 0 && !canBeAskedAgain)) return;
    this.#entries.set(url, { reply, freshUntil: now + lifetime, isPersonal });
    this.#total += reply.size;
    for (const oldest of this.#entries.keys()) {
      if (this.#total <= largestTotal) break;
      this.remove(oldest);
    }
  }

  /** The broker has answered 304: the cached response is fresh again. */
  revalidate(call: Call, { headers }: Reply): void {
    const entry = this.#entries.get(call.url);
    if (!entry) return;
    const merged = new Headers(entry.reply.headers);
    headers.forEach((value, name) => {
      merged.set(name, value);
    });
    this.keep(call, { ...entry.reply, headers: merged });
  }

  remove(url: string): void {
    this.#total -= this.#entries.get(url)?.reply.size ?? 0;
    this.#entries.delete(url);
  }

  /** The next user of this device must not see them. */
  forgetUser(): void {
    this.#forgottenAt = performance.now();
    for (const [url, entry] of this.#entries) if (entry.isPersonal) this.remove(url);
  }
}
