import type { NamedStore } from '../../backend/storage/namedStores';
import { storedVisibility } from '../../backend/storage/storedEntries';
import { StoredValue } from '../../backend/storage/storedValue';
import type { Logger } from '../../core/log/logger';
import { optionalBool, required } from '../../core/wire/json';

const leftToRightMark = '\u200e';

const { key } = storedVisibility;

/** Whether amounts are shown. Hidden by default; the choice outlives the sign-out. */
export class AmountVisibility extends StoredValue<boolean> {
  constructor(store: Pick<NamedStore, 'read' | 'write'>, log: Logger) {
    const read = (stored: unknown): boolean => optionalBool(required(stored, 'map', key).showBalanceRelated, key) ?? false;
    super({ key, usual: false, read, write: (showBalanceRelated) => ({ showBalanceRelated }) }, store, log);
  }

  get isShown$() {
    return this.current;
  }

  toggle = (): void => void this.set(!this.current.value);
}

/** Replaces digits with stars; signs and currencies stay. */
export function maskAmounts(text: string, isShown: boolean): string {
  if (isShown) return text;
  const masked = text.replace(/[0-9][0-9,.]*/g, '****');
  // Unlike digits, stars have no direction: the mark at the front needs a counterpart at the end.
  return masked.startsWith(leftToRightMark) ? masked + leftToRightMark : masked;
}
