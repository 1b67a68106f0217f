import type { Inspections } from '../clients/inspections';
import type { Channel, Invocation } from './channel';

export type DepositChecks = Pick<Inspections, 'depositCheck' | 'events'>;

/** One connection that waits for the results of liveness checks. */
export class DepositSession {
  readonly accountId = undefined;
  readonly #checks: DepositChecks;
  readonly #channel: Channel;
  readonly #clientId: string;
  readonly #followed = new Set<string>();

  constructor(checks: DepositChecks, channel: Channel, clientId: string) {
    this.#checks = checks;
    this.#channel = channel;
    this.#clientId = clientId;
    checks.events.on('changed', this.#onChanged);
  }

  called({ id, target, values: [inspectionId] }: Invocation): void {
    if (target !== 'SubscribeInspectionStatusChange') {
      this.#channel.fail(id, `Unknown method ${target}.`);
      return;
    }
    if (typeof inspectionId !== 'string') {
      this.#channel.fail(id, 'The argument is not a text.');
      return;
    }
    this.#followed.add(inspectionId);
    this.#sendStatus(inspectionId);
    this.#channel.reply(id, { accessFailed: 0, exception: null, correlationId: null, localizationKey: '', localizationDefault: '' });
  }

  close(): void {
    this.#checks.events.off('changed', this.#onChanged);
  }

  #sendStatus(inspectionId: string): void {
    this.#channel.emit('OnInspectionStatusChanged', this.#checks.depositCheck(inspectionId, this.#clientId));
  }

  readonly #onChanged = (inspectionId: string): void => {
    if (this.#followed.has(inspectionId)) this.#sendStatus(inspectionId);
  };
}
