import type { Instrument } from '../market/instruments';
import type { Market } from '../market/market';
import type { Channel, Invocation } from './channel';
import { hoursJson } from './wireRecords';

/** One connection that receives the opening and closing of markets. */
export class HoursSession {
  readonly accountId = undefined;
  readonly #market: Market;
  readonly #channel: Channel;

  constructor(market: Market, channel: Channel) {
    this.#market = market;
    this.#channel = channel;
    market.events.on('hours', this.#sendHours);
    this.#sendHours(market.instruments);
  }

  called({ id, target }: Invocation): void {
    this.#channel.fail(id, `Unknown method ${target}.`);
  }

  close(): void {
    this.#market.events.off('hours', this.#sendHours);
  }

  readonly #sendHours = (instruments: readonly Instrument[]): void => {
    this.#channel.emit(
      'OnSymbolMarketStatusChanged',
      instruments.map((instrument) => hoursJson(instrument, this.#market)),
    );
  };
}
