import type { Quote } from '../../src/trading/model/quoteBook';
import { openPrice } from '../common/quoteMessages';
import { type Feed, names, tradesOfEach } from './feed';

/** The least that can show the same: plain cells, the latest texts of each written once a frame. */
export function openBarePage(root: HTMLElement): Feed {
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

  const latest = new Map<string, Quote>();
  let isWaiting = false;
  const write = (): void => {
    isWaiting = false;
    for (const [name, { bid }] of latest) {
      const profit = (Number(bid) - openPrice(names.indexOf(name))) * 10_000;
      const [total, ...rows] = cells.get(name) ?? [];
      if (total) total[1].data = `$${(profit * tradesOfEach).toFixed(2)}`;
      for (const [price, own] of rows) {
        price.data = `> ${bid}`;
        own.data = `$${profit.toFixed(2)}`;
      }
    }
    latest.clear();
  };
  return {
    quotes: (quotes) => {
      for (const quote of quotes) latest.set(quote.symbol, quote);
      if (!isWaiting) requestAnimationFrame(write);
      isWaiting = true;
    },
    orders: () => undefined,
  };
}
