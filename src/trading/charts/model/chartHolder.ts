import type { Logger } from '../../../core/log/logger';
import { type Handlers, StateHolder } from '../../../core/state/stateHolder';
import type { CandleChartRepository, ChartSymbol } from './candleChartRepository';
import { type CandleSeries, pageSize } from './candleSeries';
import {
  type ChartPeriod,
  type ChartSettings,
  type MainState,
  type SecondaryState,
  type ViewChartType,
  viewChartTypes,
} from './chartSettings';

/** Panels of the full-screen toolbar. */
export type SymbolCandleChartMenuItem = 'chartTypes' | 'periods' | 'indicators' | 'none';

type SymbolCandleChartEvent =
  | { readonly type: 'LoadSymbolCandleChartEvent' }
  | { readonly type: 'AddMoreToCandleChartEvent' }
  | { readonly type: 'ChangeOpenedMenu'; readonly menu: SymbolCandleChartMenuItem }
  | { readonly type: 'CloseMenu' }
  | { readonly type: 'ChangeRotation'; readonly isLandscape: boolean }
  | { readonly type: 'ChangeVolumeVisibility'; readonly isVolumeHidden: boolean }
  | { readonly type: 'ChangeMainState'; readonly mainState: MainState }
  | { readonly type: 'ChangeSecondaryState'; readonly secondaryState: SecondaryState }
  | { readonly type: 'ChangeChartTypeEvent'; readonly chartType: ViewChartType }
  | { readonly type: 'ChangeChartPeriodEvent'; readonly period: ChartPeriod };

export interface SymbolCandleChartModel {
  readonly settings: ChartSettings;
  /** Candles of the selected period. They change too often to be part of this state. */
  readonly series: CandleSeries;
  readonly isLandscape: boolean;
  readonly openedMenu: SymbolCandleChartMenuItem;
}

interface Services {
  readonly accountId: string;
  readonly symbol: ChartSymbol;
  readonly repository: CandleChartRepository;
  readonly log: Logger;
}

/** State of one chart. */
export class ChartHolder extends StateHolder<SymbolCandleChartEvent, SymbolCandleChartModel, Services> {
  protected readonly name = 'SymbolCandleChartBloc';
  protected override readonly eventSuffix = 'ChartEvent';
  #close = (): void => undefined;

  constructor(services: Services) {
    super(services, { isLoading: true }, { type: 'LoadSymbolCandleChartEvent' });
  }

  get symbol(): ChartSymbol {
    return this.services.symbol;
  }

  protected readonly handlers: Handlers<SymbolCandleChartEvent> = {
    LoadSymbolCandleChartEvent: async () => {
      if (!this.state.data) {
        const settings = await this.services.repository.loadChartSettings();
        if (this.isDisposed || this.state.data) return;
        this.change({
          isLoading: false,
          data: { settings, series: this.#open(settings.period), isLandscape: false, openedMenu: 'none' },
        });
      }
      await this.#load();
    },

    AddMoreToCandleChartEvent: () => this.#ofShown((series) => series.loadOlder()),

    ChangeOpenedMenu: ({ menu }) => this.changeData({ openedMenu: menu }),
    CloseMenu: () => this.changeData({ openedMenu: 'none' }),
    ChangeRotation: ({ isLandscape }) => this.changeData({ isLandscape, openedMenu: 'none' }),

    ChangeVolumeVisibility: ({ isVolumeHidden }) => this.#choose({ isVolumeHidden }),
    ChangeMainState: ({ mainState }) => this.#choose({ mainState }),
    ChangeSecondaryState: ({ secondaryState }) => this.#choose({ secondaryState }),

    ChangeChartTypeEvent: ({ chartType: style }) => {
      const { chartType, isFilled } = viewChartTypes[style];
      this.#choose({ chartType, isFilled }, { openedMenu: 'none' });
    },

    ChangeChartPeriodEvent: async ({ period }) => {
      if (!this.state.data || period === this.state.data.settings.period) return;
      this.#close();
      this.#choose({ period }, { series: this.#open(period), openedMenu: 'none' });
      await this.#load();
    },
  };

  override dispose(): void {
    this.#close();
    super.dispose();
  }

  #choose(choice: Partial<ChartSettings>, change: Partial<SymbolCandleChartModel> = {}): void {
    const model = this.state.data;
    if (!model) return;
    const settings = { ...model.settings, ...choice };
    this.services.repository.persistChartSettings(settings, this.symbol);
    this.changeData({ settings, ...change });
  }

  #open(period: ChartPeriod): CandleSeries {
    const series = this.services.repository.series(this.services.accountId, this.symbol, period);
    this.#close = series.open();
    return series;
  }

  /** The second page is prefetched, so that scrolling back starts at once. */
  #load(): Promise<void> {
    return this.#ofShown(async (series) => {
      await series.refresh();
      if (series.candles.length < 2 * pageSize) await series.loadOlder();
    });
  }

  /** Reports an error only while its series is on screen. A series without candles shows the error itself. */
  async #ofShown(load: (series: CandleSeries) => Promise<void>): Promise<void> {
    const series = this.state.data?.series;
    if (!series) return;
    try {
      await load(series);
    } catch (error) {
      if (series === this.state.data?.series && series.candles.length > 0) throw error;
      this.log.exception(`Candles of ${this.symbol.name} cannot be loaded`, error, this.name);
    }
  }
}
