import { keysOf } from '../../../core/keysOf';
import { type JsonObject, optional, optionalBool, optionalList, required } from '../../../core/wire/json';

/** Length in minutes, and a label that is the same in every language. */
const periods = {
  minute1: { minutes: 1, label: '1m' },
  minute5: { minutes: 5, label: '5m' },
  minute15: { minutes: 15, label: '15m' },
  minute30: { minutes: 30, label: '30m' },
  hour1: { minutes: 60, label: '1h' },
  hour4: { minutes: 240, label: '4h' },
  day1: { minutes: 1440, label: '1D' },
  week1: { minutes: 10080, label: '1W' },
  month1: { minutes: 43200, label: '1M' },
} as const;

export type ChartPeriod = keyof typeof periods;

export const minutesOf = (period: ChartPeriod): number => periods[period].minutes;
export const labelOf = (period: ChartPeriod): string => periods[period].label;

/** Periods that users can choose. Longer ones are only supported in stored settings. */
export const chartPeriodOptions = [
  'minute1',
  'minute5',
  'minute15',
  'minute30',
  'hour1',
  'hour4',
  'day1',
] as const satisfies readonly ChartPeriod[];

const periodOfMinutes = (minutes: number | undefined): ChartPeriod =>
  keysOf(periods).find((period) => minutesOf(period) === minutes) ?? 'minute1';

const chartTypes = ['LINE', 'CANDLE', 'OHLC'] as const;
const mainStates = ['MA', 'BOLL', 'NONE'] as const;
const secondaryStates = ['MACD', 'KDJ', 'RSI', 'WR', 'CCI', 'NONE'] as const;

type ChartType = (typeof chartTypes)[number];
export type MainState = (typeof mainStates)[number];
export type SecondaryState = (typeof secondaryStates)[number];

/** The user's chart settings, shared by all instruments. */
export interface ChartSettings {
  readonly period: ChartPeriod;
  readonly chartType: ChartType;
  readonly isFilled: boolean;
  readonly isVolumeHidden: boolean;
  readonly mainState: MainState;
  readonly secondaryState: SecondaryState;
  /** Numbers of candles of the moving averages. */
  readonly averageLengths: readonly number[];
}

const usualLengths: readonly number[] = [5, 10, 20];

export const defaultChartSettings: ChartSettings = {
  period: 'minute1',
  chartType: 'CANDLE',
  isFilled: true,
  isVolumeHidden: true,
  mainState: 'NONE',
  secondaryState: 'NONE',
  averageLengths: usualLengths,
};

/** At most three, shortest first. */
const shortestLengths = (days: readonly number[]): readonly number[] =>
  days.length === 0 ? usualLengths : [...days].sort((a, b) => a - b).slice(0, 3);

export function readChartSettings(value: unknown): ChartSettings {
  const json = optional(value, 'map', 'chartSettings') ?? {};
  const member = <Name extends string>(key: string, names: readonly Name[], usual: Name): Name =>
    names.find((name) => name === json[key]) ?? usual;
  return {
    period: periodOfMinutes(optional(json.period, 'int', 'period')),
    chartType: member('chartType', chartTypes, defaultChartSettings.chartType),
    isFilled: optionalBool(json.isFilled, 'isFilled') ?? true,
    isVolumeHidden: optionalBool(json.volHidden, 'volHidden') ?? true,
    mainState: member('mainState', mainStates, 'NONE'),
    secondaryState: member('secondaryState', secondaryStates, 'NONE'),
    averageLengths: shortestLengths(readLengths(json.maDayList)),
  };
}

function readLengths(value: unknown): readonly number[] {
  try {
    return (optionalList(value, (day) => required(day, 'int', 'maDayList'), 'maDayList') ?? []).filter((day) => day > 0);
  } catch {
    return [];
  }
}

export const writeChartSettings = (settings: ChartSettings, symbol: { readonly id: number; readonly name: string }): JsonObject => ({
  symbol: { id: symbol.id, symbolName: symbol.name },
  period: minutesOf(settings.period),
  isFilled: settings.isFilled,
  volHidden: settings.isVolumeHidden,
  chartType: settings.chartType,
  mainState: settings.mainState,
  secondaryState: settings.secondaryState,
  maDayList: usualLengths,
});

/** Chart types on offer: a drawing type combined with its fill. */
export const viewChartTypes = {
  filledCandle: { chartType: 'CANDLE', isFilled: true, icon: 'candles', label: 'chart_label_filled_candle' },
  unfilledCandle: { chartType: 'CANDLE', isFilled: false, icon: 'candlesEmpty', label: 'chart_label_unfilled_candle' },
  ohlc: { chartType: 'OHLC', isFilled: false, icon: 'bars', label: 'chart_label_ohlc' },
  filledLine: { chartType: 'LINE', isFilled: true, icon: 'areaChart', label: 'chart_label_filled_line' },
  unfilledLine: { chartType: 'LINE', isFilled: false, icon: 'lineChart', label: 'chart_label_unfilled_line' },
} as const;

export type ViewChartType = keyof typeof viewChartTypes;

export function viewChartTypeOf({ chartType, isFilled }: Pick<ChartSettings, 'chartType' | 'isFilled'>): ViewChartType {
  if (chartType === 'OHLC') return 'ohlc';
  if (chartType === 'CANDLE') return isFilled ? 'filledCandle' : 'unfilledCandle';
  return isFilled ? 'filledLine' : 'unfilledLine';
}
