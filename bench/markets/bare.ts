import './bare.css';
import { names, type QuoteRecord, type TakeQuotes } from './feed';

/** The least that can show the same: plain cells, the latest text of each written once a frame. */
export function openBarePage(root: HTMLElement): TakeQuotes {
  const cells = new Map<string, readonly [bid: Text, ask: Text]>();
  for (const name of names) {
    const row = root.appendChild(document.createElement('div'));
    row.className = 'row';
    row.appendChild(document.createElement('span')).textContent = name;
    const [bid, ask] = [new Text(), new Text()];
    row.appendChild(document.createElement('span')).append(bid);
    row.appendChild(document.createElement('span')).append(ask);
    cells.set(name, [bid, ask]);
  }

  const latest = new Map<string, QuoteRecord>();
  let isWaiting = false;
  const write = (): void => {
    isWaiting = false;
    for (const [name, { b, a }] of latest) {
      const [bid, ask] = cells.get(name) ?? [];
      if (bid) bid.data = b;
      if (ask) ask.data = a;
    }
    latest.clear();
  };
  return (records) => {
    for (const record of records) latest.set(record.s, record);
    if (!isWaiting) requestAnimationFrame(write);
    isWaiting = true;
  };
}
