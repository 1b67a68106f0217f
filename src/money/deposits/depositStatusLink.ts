import { filter, firstValueFrom, type Observable, ReplaySubject } from 'rxjs';
import { HubLink } from '../../backend/hub/hubLink';
import type { ConnectHub } from '../../backend/hub/hubSocket';
import type { Logger } from '../../core/log/logger';
import { optionalText, required, requiredEnum } from '../../core/wire/json';

const depositTransactionStatuses = ['created', 'passed', 'failed'] as const;

/** State of the check before a deposit. After a success it contains the payment address. */
export interface DepositStatusMessage {
  readonly status: (typeof depositTransactionStatuses)[number];
  readonly url: string | undefined;
  readonly transactionId: string | undefined;
}

function readDepositStatus(value: unknown): DepositStatusMessage {
  const json = required(value, 'map', 'depositStatus');
  return {
    // A missing status must not count as success.
    status: requiredEnum(json.status ?? depositTransactionStatuses.indexOf('failed'), depositTransactionStatuses, 'depositStatus'),
    url: optionalText(json.url, 'url'),
    transactionId: optionalText(json.transactionId, 'transactionId'),
  };
}

interface Parts {
  readonly connect: ConnectHub;
  readonly inspectionId: string;
  readonly wakeUps: Observable<unknown>;
  readonly log: Logger;
}

const tag = 'DepositSocketHandler';

/** Receives the state of a check from the broker. Reconnects until the result is known. */
export class DepositStatusLink {
  readonly #messages = new ReplaySubject<DepositStatusMessage>();
  readonly #link: HubLink;

  constructor({ connect, inspectionId, wakeUps, log }: Parts) {
    const receive = (record: unknown): void => {
      try {
        const message = readDepositStatus(record);
        this.#messages.next(message);
        if (message.status !== 'created') this.dispose();
      } catch (error) {
        log.exception('The state of a check cannot be read', error, tag);
      }
    };
    this.#link = new HubLink({
      connect,
      events: { OnInspectionStatusChanged: (records) => records.forEach(receive) },
      login: async (call) => void (await call('SubscribeInspectionStatusChange', inspectionId)),
      wakeUps,
      log,
      tag,
    });
  }

  /** The first state. */
  get created(): Promise<DepositStatusMessage> {
    return firstValueFrom(this.#messages);
  }

  /** The final state. */
  get completed(): Promise<DepositStatusMessage> {
    return firstValueFrom(this.#messages.pipe(filter(({ status }) => status !== 'created')));
  }

  dispose(): void {
    this.#link.dispose();
  }
}
