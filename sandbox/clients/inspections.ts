import { randomBytes, randomUUID } from 'node:crypto';
import { EventEmitter } from 'node:events';
import { isDeepStrictEqual } from 'node:util';
import type { Clock } from '../clock';
import type { Market } from '../market/market';
import type { Clients } from './clients';
import type { Money } from './money';
import type { Client, DepositOrder, IdentityToken, Inspection } from './state';
import type { Store } from './store';
import { checkStatus, type Verification } from './verification';

/** Status of a liveness check before a deposit. */
export interface DepositCheck {
  readonly status: 0 | 1 | 2;
  readonly url?: string;
  readonly transactionId?: string;
}

type Parts = {
  readonly store: Store;
  readonly clock: Clock;
  readonly clients: Clients;
  readonly money: Money;
  readonly verification: Verification;
  readonly market: Market;
};

/** Identity checks of clients and liveness checks of deposits. */
export class Inspections {
  /** Emitted with the inspection's id when its result is known. */
  readonly events = new EventEmitter<{ changed: [inspectionId: string] }>();
  readonly #parts: Parts;

  constructor(parts: Parts) {
    this.#parts = parts;
  }

  open(client: Client, remoteIpAddress: string, deposit?: DepositOrder): Inspection {
    const { store, clock } = this.#parts;
    const id = `insp-${store.next('inspection')}`;
    const payload = deposit && { mt4Login: deposit.accountNumber, usdAmount: deposit.accountAmount, pspName: deposit.title };
    const signed = {
      data: { inspectionId: id, clientAccountId: client.id, remoteIpAddress, ...(payload && { payload }) },
      timestamp: String(Math.floor(clock.now() / 1000)),
      signature: randomBytes(24).toString('base64'),
    };
    const kind = deposit ? 'selfie' : 'account';
    const inspection: Inspection = { id, clientId: client.id, kind, signed, status: 0, ...(deposit && { deposit }) };
    store.state.inspections.push(inspection);
    return inspection;
  }

  /** Returns the token that opens the check's screen, or undefined when the client modified the signed data. */
  start(client: Client, kind: Inspection['kind'], signed: unknown): IdentityToken | undefined {
    const { store, clock } = this.#parts;
    const known = store.state.inspections.find((each) => isDeepStrictEqual(each.signed, signed));
    if (known?.clientId !== client.id || known.kind !== kind) return undefined;
    const now = clock.now();
    const token: IdentityToken = { token: `idt-${randomUUID()}`, inspectionId: known.id, expires: now + 10 * 60_000 };
    store.state.identityTokens = [...store.state.identityTokens.filter(({ expires }) => expires > now), token];
    return token;
  }

  byToken(token: string): Inspection | undefined {
    const { store, clock } = this.#parts;
    const found = store.state.identityTokens.find((each) => each.token === token && each.expires > clock.now());
    return store.state.inspections.find((each) => each.id === found?.inspectionId);
  }

  /** Finishes a check and invalidates its token. */
  finish(token: string, inspection: Inspection, passed: boolean): void {
    const { store, clients, money, verification, market } = this.#parts;
    store.state.identityTokens = store.state.identityTokens.filter((each) => each.token !== token);
    const client = clients.byId(inspection.clientId);
    if (!client) return;
    if (inspection.kind === 'account') {
      if (passed) verification.start(client, 'statusNumber');
      else verification.set(client, 'statusNumber', checkStatus.rejected);
    } else if (inspection.status === 0) {
      const account = inspection.deposit && market.ledger.account(inspection.deposit.accountNumber);
      if (passed && account && inspection.deposit) inspection.transactionId = money.deposit(client, account, inspection.deposit).id;
      client.livenessFailed = !passed;
    }
    if (inspection.status === 0) inspection.status = passed ? 1 : 2;
    this.events.emit('changed', inspection.id);
  }

  /** Unknown inspections and those of other clients count as failed. */
  depositCheck(inspectionId: string, clientId: string): DepositCheck {
    const found = this.#parts.store.state.inspections.find((each) => each.id === inspectionId && each.clientId === clientId);
    if (!found?.deposit) return { status: 2 };
    const { status, transactionId, deposit } = found;
    return status === 1 && transactionId ? { status, url: `${deposit.origin}/pay/${transactionId}`, transactionId } : { status };
  }
}
