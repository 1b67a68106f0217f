import type { Notifier } from './notifier';
import type { Schedule } from './schedule';
import type { Client } from './state';

type Field = 'statusNumber' | 'bankCardStatus';

export const checkStatus = { none: 0, processing: 1, approved: 2, rejected: 3 } as const;

const texts = {
  statusNumber: ['waits for verification', 'is being checked', 'is verified', 'was not verified', 'is disabled'],
  bankCardStatus: ['is missing', 'is being checked', 'is verified', 'was not verified'],
};

/** Verification of the client's identity and bank card. */
export class Verification {
  readonly #schedule: Schedule;
  readonly #notifier: Notifier;

  constructor(schedule: Schedule, notifier: Notifier) {
    this.#schedule = schedule;
    this.#notifier = notifier;
  }

  /** The result follows after a delay. */
  start(client: Client, field: Field, outcome: number = checkStatus.approved): void {
    this.set(client, field, checkStatus.processing);
    this.#schedule.after(20, { kind: 'client', id: client.id, field, status: outcome });
  }

  set(client: Client, field: Field, status: number): void {
    this.#schedule.cancel(client.id, field);
    if (client[field] === status) return;
    client[field] = status;
    // An approved card allows withdrawals to its bank.
    if (field === 'bankCardStatus' && status === checkStatus.approved && !client.destinations.includes('bank'))
      client.destinations.push('bank');
    const subject = field === 'statusNumber' ? 'Your profile' : 'Your bank card';
    this.#notifier.notify(client.id, {
      source: 'Verification',
      content: `${subject} ${texts[field][status] ?? 'has changed'}.`,
      link: '/profile-details',
    });
  }
}
