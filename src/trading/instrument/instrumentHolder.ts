import type { Logger } from '../../core/log/logger';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import type { TradingSymbol } from '../model/symbols/symbol';
import type { SymbolsService } from '../model/symbols/symbolsService';

type InstrumentEvent = { readonly type: 'LoadTerminalEvent' } | { readonly type: 'UpdateTerminalEvent' };

interface InstrumentData {
  /** Undefined if the active account cannot trade it. */
  readonly symbol: TradingSymbol | undefined;
}

interface Services {
  readonly symbols: Pick<SymbolsService, 'categories' | 'find' | 'load'>;
  readonly symbolName: string;
  readonly log: Logger;
}

/** One instrument. Also works if its page is the first one that is opened. */
export class InstrumentHolder extends StateHolder<InstrumentEvent, InstrumentData, Services> {
  protected readonly name = 'InstrumentHolder';

  constructor(services: Services) {
    const symbol = services.symbols.find(services.symbolName);
    super(services, symbol ? { data: { symbol } } : { isLoading: true }, { type: 'LoadTerminalEvent' });
    this.follow(services.symbols.categories, () => ({ type: 'UpdateTerminalEvent' }));
  }

  get #symbol(): TradingSymbol | undefined {
    return this.services.symbols.find(this.services.symbolName);
  }

  protected readonly handlers: Handlers<InstrumentEvent> = {
    LoadTerminalEvent: async () => {
      if (!this.state.data) this.change({ isLoading: true });
      await this.services.symbols.load();
      this.change({ isLoading: false, data: { symbol: this.#symbol } });
    },
    UpdateTerminalEvent: () => {
      // An empty list means that it is still loading.
      if (this.services.symbols.categories.value.length > 0) this.changeData({ symbol: this.#symbol });
    },
  };
}
