import { BehaviorSubject } from 'rxjs';
import type { NamedStore } from '../../backend/storage/namedStores';
import { optionalBool, required } from '../../core/json';
import type { Logger } from '../../core/logger';

const key = 'SensitiveInfoViewModel';

/** Whether amounts are shown. Hidden until the client opens the eye; the choice outlives sign-outs. */
export class AmountVisibility {
  readonly isShown = new BehaviorSubject(false);
  readonly #store: Pick<NamedStore, 'read' | 'write'>;
  readonly #log: Logger;

  constructor(store: Pick<NamedStore, 'read' | 'write'>, log: Logger) {
    this.#store = store;
    this.#log = log;
  }

  async load(): Promise<void> {
    try {
      const isShown = await this.#store.read(key, (value) => optionalBool(required(value, 'map', key).showBalanceRelated, key) ?? false);
      if (isShown !== undefined) this.isShown.next(isShown);
    } catch (error) {
      this.#log.exception('The choice to hide amounts cannot be read', error, 'AmountVisibility');
    }
  }

  toggle = (): void => {
    const showBalanceRelated = !this.isShown.value;
    this.isShown.next(showBalanceRelated);
    Promise.resolve(this.#store.write(key, { showBalanceRelated })).catch((error: unknown) =>
      this.#log.exception('The choice to hide amounts cannot be kept', error, 'AmountVisibility'),
    );
  };
}

/** Figures of a text give way to stars; signs and currencies stay. */
export const maskAmounts = (text: string, isShown: boolean): string => (isShown ? text : text.replace(/[0-9][0-9,.]*/g, '****'));
