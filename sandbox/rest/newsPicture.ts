import { escaped } from '../http/html';

interface Colors {
  readonly dark: string;
  readonly light: string;
  readonly line: string;
}

type Draw = (seed: number, colors: Colors) => string;

const curve: Draw = (seed, { line }) => {
  const heightAt = (i: number): number => 380 - i * 18 - 46 * Math.sin(i * 1.3 + seed) - 20 * Math.cos(i * 2.9 + seed * 2);
  const points = Array.from({ length: 11 }, (_, i) => [i * 82 - 10, heightAt(i)] as const);
  const path = points
    .map(([x, y], i) => {
      const [beforeX, beforeY] = points[i - 1] ?? [x, y];
      const middle = (beforeX + x) / 2;
      return i === 0 ? `M${x} ${y}` : `C${middle} ${beforeY} ${middle} ${y} ${x} ${y}`;
    })
    .join('');
  const [x, y] = points[8] ?? [0, 0];
  return `<path d="${path}" fill="none" stroke="${line}" stroke-width="7" stroke-linecap="round"/>
<circle cx="${x}" cy="${y}" r="26" fill="${line}" opacity=".25"/><circle cx="${x}" cy="${y}" r="11" fill="${line}"/>`;
};

const sign =
  (text: string): Draw =>
  (seed, colors) =>
    `<text x="${170 + ((seed * 97) % 130)}" y="450" font-family="Roboto, Arial, sans-serif" font-size="520" font-weight="700" text-anchor="middle" fill="${colors.line}" opacity=".13">${escaped(text)}</text>${curve(seed, colors)}`;

const bars: Draw = (_, { line, dark }) =>
  [
    [400, 170],
    [285, 275],
    [515, 275],
    [170, 380],
    [400, 380],
    [630, 380],
  ]
    .map(
      ([x = 0, y = 0]) =>
        `<path d="M${x - 75} ${y}h150l32 92h-214z" fill="${line}" stroke="${dark}" stroke-width="5" stroke-linejoin="round"/><path d="M${x - 60} ${y + 14}h120l6 18h-132z" fill="#fff" opacity=".45"/>`,
    )
    .join('');

const skyline: Draw = (seed, { line }) => {
  const houses = Array.from({ length: 11 }, (_, i) => {
    const height = 110 + 200 * Math.abs(Math.sin(i * 2.1 + (seed % 7)));
    return `<rect x="${i * 74 - 6}" y="${533 - height}" width="66" height="${height}" rx="3"/>`;
  });
  return `<circle cx="${260 + ((seed * 53) % 280)}" cy="250" r="92" fill="#fff" opacity=".75"/><g fill="${line}">${houses.join('')}</g>`;
};

const barrels: Draw = (_, { line, dark }) =>
  [190, 400, 610]
    .map(
      (x) =>
        `<rect x="${x - 85}" y="190" width="170" height="270" rx="16" fill="${dark}"/><path d="M${x - 92} 196h184M${x - 92} 280h184M${x - 92} 368h184M${x - 92} 454h184" stroke="${line}" stroke-width="13" stroke-linecap="round"/>`,
    )
    .join('');

const candles: Draw = (seed, { line }) =>
  Array.from({ length: 16 }, (_, i) => {
    const [open, close] = [i, i + 1].map((at) => 330 - at * 7 - 70 * Math.sin(at * 0.7 + seed));
    const [top, end] = [Math.min(open ?? 0, close ?? 0), Math.max(open ?? 0, close ?? 0)];
    const x = 46 + i * 46;
    const color = (close ?? 0) < (open ?? 0) ? '#5fd39a' : '#ff8a7a';
    const wick = 14 + 26 * Math.abs(Math.sin(i * 3.1 + seed));
    return `<path d="M${x} ${top - wick}V${end + 40 - wick}" stroke="${line}" stroke-width="4"/><rect x="${x - 13}" y="${top}" width="26" height="${Math.max(6, end - top)}" rx="3" fill="${color}"/>`;
  }).join('');

const grid = Array.from({ length: 5 }, (_, i) => `M0 ${90 + i * 90}H800`).join('');
const chart: Draw = (seed, colors) => `<path d="${grid}" stroke="${colors.line}" stroke-width="2" opacity=".16"/>${curve(seed, colors)}`;

const missing: Draw = (_, { line }) =>
  `<g fill="none" stroke="${line}" stroke-width="14" stroke-linejoin="round"><rect x="290" y="172" width="220" height="190" rx="24"/><path d="M296 330l62-66 44 42 38-34 66 62"/><circle cx="450" cy="226" r="17"/></g>`;

const blue = { dark: '#0d1f5c', light: '#2f63e6', line: '#dfe8ff' };
const slate = { dark: '#141b2d', light: '#2b3a5c', line: '#cfdcff' };

/** Subjects of the pictures. */
const motifs: Readonly<Record<string, readonly [draw: Draw, colors: Colors]>> = {
  dollar: [sign('$'), blue],
  euro: [sign('€'), { dark: '#2b1742', light: '#7b4bb3', line: '#f4d9ff' }],
  yen: [sign('¥'), { dark: '#4a1020', light: '#c0415a', line: '#ffe1e6' }],
  bitcoin: [sign('₿'), { dark: '#10261c', light: '#2f8f5b', line: '#d7ffe6' }],
  gold: [bars, { dark: '#3a2606', light: '#7d5510', line: '#f2bf4a' }],
  shares: [skyline, { dark: '#f0a58a', light: '#f8d5a8', line: '#5b3c63' }],
  oil: [barrels, { dark: '#0b2e33', light: '#2c7a7b', line: '#ffb26b' }],
  candles: [candles, slate],
  chart: [chart, slate],
  placeholder: [missing, { dark: '#e3e7f0', light: '#e3e7f0', line: '#a3adc2' }],
};

/** Draws a picture; undefined for an unknown subject. The seed varies it. */
export function newsPicture(motif: string, seed: number, width: number, height: number): string | undefined {
  const [draw, colors] = (Object.hasOwn(motifs, motif) && motifs[motif]) || [];
  if (!draw || !colors) return undefined;
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 800 533" width="${width}" height="${height}">
<defs><linearGradient id="a" x2="1" y2="1"><stop stop-color="${colors.dark}"/><stop offset="1" stop-color="${colors.light}"/></linearGradient></defs>
<rect width="800" height="533" fill="url(#a)"/>${draw(seed, colors)}</svg>`;
}
