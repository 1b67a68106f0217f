import { Journal, type JournalParts } from '../../backend/storage/journal';
import { required } from '../../core/wire/json';

interface OpenDeposit {
  /** Of its transaction. */
  readonly id: string;
  readonly accountId: string;
  /** In milliseconds since 1970. */
  readonly since: number;
  readonly isEnded?: boolean;
}

/** Milliseconds after which nobody expects a message any more. */
const memory = 24 * 3_600_000;

/** Deposits whose payment page was opened, on the device until the user knows the result. */
export class DepositJournal extends Journal<OpenDeposit> {
  constructor(parts: JournalParts) {
    const isRemembered = ({ isEnded, since }: OpenDeposit): boolean => !isEnded && Math.abs(Date.now() - since) < memory;
    super({ key: 'deposits', readEntry, isRemembered, atSignOut: (deposit) => deposit }, parts);
  }
}

function readEntry(value: unknown): OpenDeposit {
  const { id, accountId, since } = required(value, 'map');
  return { id: required(id, 'string'), accountId: required(accountId, 'string'), since: required(since, 'int') };
}
