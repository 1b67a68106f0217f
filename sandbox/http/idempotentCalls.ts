/** More than can be in flight at the same time. */
const most = 500;

/**
 * Idempotency: remembers the replies of mutating calls by request id. Browsers resend a request with the same id when the
 * connection breaks before the response; it gets the stored reply instead of running again.
 */
export class IdempotentCalls<Answer> {
  readonly #answers = new Map<string, Answer>();

  once(id: string, run: () => Answer): Answer {
    const known = this.#answers.get(id);
    if (known !== undefined) return known;
    const answer = run();
    this.#answers.set(id, answer);
    const [oldest] = this.#answers.keys();
    if (this.#answers.size > most && oldest !== undefined) this.#answers.delete(oldest);
    return answer;
  }
}
