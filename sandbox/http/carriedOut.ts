/** More than can be on their way at one time. */
const most = 500;

/**
 * Calls that change something, by the id that their sender gave them. Browsers repeat a call by themselves when its connection breaks
 * before the answer, with the same id: it is answered again, not carried out again.
 */
export class CarriedOut<Answer> {
  readonly #answers = new Map<string, Answer>();

  once(id: string, carryOut: () => Answer): Answer {
    const known = this.#answers.get(id);
    if (known !== undefined) return known;
    const answer = carryOut();
    this.#answers.set(id, answer);
    const [oldest] = this.#answers.keys();
    if (this.#answers.size > most && oldest !== undefined) this.#answers.delete(oldest);
    return answer;
  }
}
