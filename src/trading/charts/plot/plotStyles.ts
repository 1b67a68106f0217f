import type { DeepPartial, Styles } from 'klinecharts';
import type { ChartSettings } from '../model/chartSettings';

type Look = Pick<ChartSettings, 'chartType' | 'isFilled'>;

const family = '"Roboto Variable", roboto, system-ui, sans-serif';

const candleType = ({ chartType, isFilled }: Look) =>
  chartType === 'OHLC' ? 'ohlc' : chartType === 'LINE' ? 'area' : isFilled ? 'candle_solid' : 'candle_stroke';

/** Reads the theme's colours from the element, because a canvas knows no CSS properties. */
export function plotStyles(element: Element, look: Look, infoLabels: readonly string[], textSize: number): DeepPartial<Styles> {
  const style = getComputedStyle(element);
  const color = (name: string): string => style.getPropertyValue(name).trim();
  const [surface, line, text, quiet] = [color('--surface'), color('--line'), color('--text'), color('--text-3')];
  const [up, down, primary] = [color('--up'), color('--down'), color('--primary')];
  const [upSoft, downSoft] = [`${up}80`, `${down}80`];

  const size = 11 * textSize;
  const small = { size, family, color: quiet };
  const mark = { family, size, weight: 500, borderRadius: 4, paddingLeft: 5, paddingRight: 5, paddingTop: 4, paddingBottom: 4 };
  const crossLine = { color: quiet, dashedValue: [3, 3] };
  const crossText = { ...mark, color: surface, backgroundColor: text, borderColor: text };
  const moves = { upColor: up, downColor: down, noChangeColor: quiet };
  const values = ['{time}', '{open}', '{high}', '{low}', '{close}', '{volume}'];

  return {
    grid: { horizontal: { color: line, style: 'solid' }, vertical: { show: false } },
    candle: {
      type: candleType(look),
      bar: {
        ...moves,
        upBorderColor: up,
        downBorderColor: down,
        noChangeBorderColor: quiet,
        upWickColor: up,
        downWickColor: down,
        noChangeWickColor: quiet,
      },
      area: {
        lineColor: primary,
        lineSize: 2,
        backgroundColor: [
          { offset: 0, color: `${primary}00` },
          { offset: 1, color: `${primary}${look.isFilled ? '38' : '00'}` },
        ],
        point: { color: primary, rippleColor: `${primary}40`, animation: false, rippleRadius: 7, radius: 3.5 },
      },
      priceMark: {
        high: { color: quiet, textFamily: family, textSize: size },
        low: { color: quiet, textFamily: family, textSize: size },
        last: { ...moves, line: { dashedValue: [3, 3] }, text: { ...mark, color: surface } },
      },
      tooltip: {
        showRule: 'follow_cross',
        showType: 'rect',
        title: { show: false },
        rect: {
          color: surface,
          borderColor: line,
          borderRadius: 12,
          paddingLeft: 6,
          paddingRight: 6,
          paddingTop: 6,
          paddingBottom: 6,
          offsetTop: 8,
          offsetLeft: 8,
          offsetRight: 8,
        },
        legend: {
          ...small,
          color: text,
          marginTop: 4,
          marginBottom: 4,
          defaultValue: '–',
          template: values.map((value, i) => ({
            title: { text: `${infoLabels[i] ?? ''}\u2003`, color: quiet },
            value: { text: value, color: text },
          })),
        },
      },
    },
    indicator: {
      ohlc: { upColor: upSoft, downColor: downSoft, noChangeColor: quiet },
      bars: [{ upColor: upSoft, downColor: downSoft, noChangeColor: quiet }],
      // In a line chart, the price is drawn in the primary colour.
      lines: [color('--warn'), look.chartType === 'LINE' ? text : primary, quiet].map((each) => ({ color: each, size: 1.25 })),
      circles: [{ upColor: upSoft, downColor: downSoft, noChangeColor: quiet }],
      tooltip: {
        offsetTop: 4,
        title: { ...small, showParams: false, marginRight: 4 },
        legend: { ...small, marginLeft: 4, marginRight: 4, defaultValue: '–' },
      },
    },
    xAxis: { axisLine: { show: false }, tickLine: { show: false }, tickText: { ...small, marginStart: 6 } },
    yAxis: { axisLine: { show: false }, tickLine: { show: false }, tickText: { ...small, marginStart: 6 } },
    separator: { color: line },
    crosshair: {
      horizontal: { line: crossLine, text: crossText },
      vertical: { line: crossLine, text: crossText },
    },
  };
}
