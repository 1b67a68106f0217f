import { bareSocket } from '../common/bareSocket';
import { rounds } from '../common/rounds';
import { names, profitOf, tradesOfEach } from './trades';

/** A text in the colour of its sign. */
function cell(row: HTMLElement) {
  const element = row.appendChild(document.createElement('span'));
  const text = element.appendChild(new Text());
  return (value: string, isUp: boolean): void => {
    if (text.data === value) return;
    text.data = value;
    element.dataset.sign = isUp ? 'up' : 'down';
  };
}

/** Minimal page that shows the same: plain cells, updated with the latest texts while their instrument is visible. */
export function openBarePage(root: HTMLElement): void {
  root.className = 'bare';
  const cells = new Map<string, readonly (readonly [price: ReturnType<typeof cell>, profit: ReturnType<typeof cell>])[]>();
  for (const name of names) {
    const isVisible = (root.lastElementChild?.getBoundingClientRect().bottom ?? 0) < innerHeight;
    const rows = Array.from({ length: tradesOfEach + 1 }, (_, index) => {
      const row = root.appendChild(document.createElement('div'));
      row.appendChild(document.createElement('span')).textContent = index === 0 ? name : '+0.1';
      return [cell(row), cell(row)] as const;
    });
    if (isVisible) cells.set(name, rows);
  }

  const latest = new Map<string, string>();
  const shown = new Map<string, string>();
  const write = rounds(() => {
    for (const [name, bid] of latest) {
      const [total, ...rows] = cells.get(name) ?? [];
      if (!total) continue;
      const isRising = bid > (shown.get(name) ?? '');
      shown.set(name, bid);
      const profit = profitOf(name, bid);
      total[1](`+$${(Number(profit) * tradesOfEach).toFixed(2)}`, true);
      for (const [price, own] of rows) {
        price(`> ${bid}`, isRising);
        own(`+$${profit}`, true);
      }
    }
    latest.clear();
  });
  bareSocket({
    SendQuotes: (quotes: readonly { readonly s: string; readonly b: string }[]) => {
      for (const { s, b } of quotes) latest.set(s, b);
      write();
    },
    // Profits follow the price on screen, not the lists.
    SendOrders: () => undefined,
  });
}
