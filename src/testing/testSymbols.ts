import { BehaviorSubject } from 'rxjs';
import type { SymbolCategory, TradingSymbol } from '../trading/model/symbols/symbol';

/** A broker's instruments, which arrive when the test sends them. */
export function testSymbols() {
  const categories = new BehaviorSubject<readonly SymbolCategory[]>([]);
  const find = (name: string): TradingSymbol | undefined =>
    categories.value.flatMap(({ symbols }) => symbols).find((symbol) => symbol.name === name);
  return { categories, find };
}
