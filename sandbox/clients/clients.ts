import type { Client } from './state';
import type { Store } from './store';

export const digitsOf = (text: string): string => text.replace(/\D/g, '');
export const normalEmail = (text: string): string => text.trim().toLowerCase();

/** Finds clients by the identifiers that calls use. */
export class Clients {
  readonly #store: Store;

  constructor(store: Store) {
    this.#store = store;
  }

  get all(): readonly Client[] {
    return this.#store.state.clients;
  }

  byId(id: string | undefined): Client | undefined {
    return this.all.find((client) => client.id === id);
  }

  byEmail(email: string): Client | undefined {
    const wanted = normalEmail(email);
    return this.all.find((client) => client.email === wanted);
  }

  /** Matches country code and national number together. */
  byPhone(phone: string): Client | undefined {
    const wanted = digitsOf(phone);
    return this.all.find((client) => fullPhone(client) === wanted);
  }

  byLogin(login: string): Client | undefined {
    return login.includes('@') ? this.byEmail(login) : this.byPhone(login);
  }

  nameOf(id: string): string {
    const client = this.byId(id);
    return client ? `${client.firstName} ${client.lastName}` : '';
  }

  add(client: Client): void {
    this.#store.state.clients.push(client);
  }
}

export function fullPhone({ phoneCode, phone }: Pick<Client, 'phoneCode' | 'phone'>): string {
  return digitsOf(phoneCode) + digitsOf(phone);
}
