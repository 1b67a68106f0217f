import { bareSocket } from '../common/bareSocket';
import { rounds } from '../common/rounds';
import { openPrice } from '../common/wanderingPrices';
import { names, tradesOfEach } from './trades';

/** The least that can show the same: plain cells, and the latest texts written into those that are seen. */
export function openBarePage(root: HTMLElement): void {
  root.className = 'bare';
  const cells = new Map<string, readonly (readonly [price: Text, profit: Text])[]>();
  for (const name of names) {
    const rows = Array.from({ length: tradesOfEach + 1 }, (_, index) => {
      const row = root.appendChild(document.createElement('div'));
      row.appendChild(document.createElement('span')).textContent = index === 0 ? name : '+0.1';
      const [price, profit] = [new Text(), new Text()];
      row.appendChild(document.createElement('span')).append(price);
      row.appendChild(document.createElement('span')).append(profit);
      return [price, profit] as const;
    });
    cells.set(name, rows);
  }

  const latest = new Map<string, string>();
  const write = rounds(() => {
    for (const [name, bid] of latest) {
      const profit = (Number(bid) - openPrice(names.indexOf(name))) * 10_000;
      const [total, ...rows] = cells.get(name) ?? [];
      if (total) total[1].data = `$${(profit * tradesOfEach).toFixed(2)}`;
      for (const [price, own] of rows) {
        price.data = `> ${bid}`;
        own.data = `$${profit.toFixed(2)}`;
      }
    }
    latest.clear();
  });
  bareSocket({
    SendQuotes: (quotes: readonly { readonly s: string; readonly b: string }[]) => {
      for (const { s, b } of quotes) latest.set(s, b);
      write();
    },
  });
}
