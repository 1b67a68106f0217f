import './bare.css';
import { bareSocket } from '../common/bareSocket';
import { rounds } from '../common/rounds';
import { names } from './names';

interface Quote {
  readonly s: string;
  readonly b: string;
  readonly a: string;
}

/** A price with emphasised last digits, in the colour of its last change. */
function priceCell(row: HTMLElement) {
  const cell = row.appendChild(document.createElement('span'));
  cell.className = 'price';
  const [start, end] = [new Text(), new Text()];
  cell.append(start);
  cell.appendChild(document.createElement('b')).append(end);
  let last = '';
  return (price: string): void => {
    if (price === last) return;
    cell.dataset.move = price > last ? 'up' : 'down';
    last = price;
    const whole = price.slice(0, -2);
    if (start.data !== whole) start.data = whole;
    end.data = price.slice(-2);
  };
}

/** Minimal page that shows the same: plain cells, updated with the latest prices while visible. */
export function openBarePage(root: HTMLElement): void {
  const cells = new Map<string, readonly [bid: ReturnType<typeof priceCell>, ask: ReturnType<typeof priceCell>]>();
  for (const name of names) {
    const row = root.appendChild(document.createElement('div'));
    row.className = 'row';
    row.appendChild(document.createElement('span')).textContent = name;
    const prices = [priceCell(row), priceCell(row)] as const;
    if (row.getBoundingClientRect().top < innerHeight) cells.set(name, prices);
  }

  const latest = new Map<string, Quote>();
  const write = rounds(() => {
    for (const [name, { b, a }] of latest) {
      const [bid, ask] = cells.get(name) ?? [];
      bid?.(b);
      ask?.(a);
    }
    latest.clear();
  });
  bareSocket({
    SendQuotes: (quotes: readonly Quote[]) => {
      for (const quote of quotes) latest.set(quote.s, quote);
      write();
    },
  });
}
