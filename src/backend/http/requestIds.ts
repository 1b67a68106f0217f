import { randomId } from '../../core/randomId';
import { isFinalRefusal, mayBeDone } from './callOutcome';

/** Ids of changes that the broker may have executed. The user's next attempt at one keeps its id: the broker executes each once. */
export class RequestIds {
  readonly #open = new Map<string, string>();

  /** `change`: what the user has asked for, as plain data. Only equal changes share an id. */
  async use<Answer>(change: unknown, send: (requestId: string) => Promise<Answer>): Promise<Answer> {
    const key = JSON.stringify(change);
    const earlier = this.#open.get(key);
    const requestId = earlier ?? randomId();
    this.#open.set(key, requestId);
    try {
      const answer = await send(requestId);
      this.#open.delete(key);
      return answer;
    } catch (error) {
      // An attempt that was not sent, or came too often, says nothing about the one before.
      if (earlier === undefined ? !mayBeDone(error) : isFinalRefusal(error)) this.#open.delete(key);
      throw error;
    }
  }
}
