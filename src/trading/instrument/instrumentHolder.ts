import { CustomState } from '../../core/customState';
import type { Logger } from '../../core/logger';
import { type Handlers, StateHolder } from '../../core/stateHolder';
import type { TradingSymbol } from '../model/symbol';
import type { SymbolsService } from '../model/symbolsService';

type InstrumentEvent = { readonly type: 'LoadTerminalEvent' } | { readonly type: 'UpdateTerminalEvent' };

interface InstrumentData {
  /** Undefined when the selected account cannot trade it. */
  readonly symbol: TradingSymbol | undefined;
}

/** One instrument, also when its page is the first one that is opened. */
export class InstrumentHolder extends StateHolder<InstrumentEvent, InstrumentData> {
  protected readonly name = 'TerminalHolder';
  readonly #symbols: Pick<SymbolsService, 'categories' | 'find' | 'load'>;
  readonly #symbolName: string;

  constructor(symbols: Pick<SymbolsService, 'categories' | 'find' | 'load'>, symbolName: string, log: Logger) {
    const symbol = symbols.find(symbolName);
    super(symbol ? CustomState.initial({ data: { symbol } }) : CustomState.initial({ isLoading: true }), log);
    this.#symbols = symbols;
    this.#symbolName = symbolName;
    this.follow(symbols.categories, () => ({ type: 'UpdateTerminalEvent' }));
    void this.add({ type: 'LoadTerminalEvent' });
  }

  protected readonly handlers: Handlers<InstrumentEvent> = {
    LoadTerminalEvent: async () => {
      if (!this.state.data) this.change({ isLoading: true });
      await this.#symbols.load();
      this.change({ isLoading: false, data: { symbol: this.#symbols.find(this.#symbolName) } });
    },
    UpdateTerminalEvent: () => {
      // An empty list stands for one that is being loaded.
      if (this.#symbols.categories.value.length > 0) this.changeData({ symbol: this.#symbols.find(this.#symbolName) });
    },
  };
}
