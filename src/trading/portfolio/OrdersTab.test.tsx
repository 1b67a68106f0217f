// @vitest-environment happy-dom
import { BehaviorSubject } from 'rxjs';
import { expect, test, vi } from 'vitest';
import { CustomState } from '../../core/state/customState';
import { accountServices } from '../../testing/accountServices';
import { trade } from '../../testing/fakeTradingHub';
import { showPage } from '../../testing/showPage';
import { OrdersStore } from '../model/ordersStore';
import { QuoteBook } from '../model/quotes/quoteBook';
import { SymbolsService } from '../model/symbols/symbolsService';
import { OrdersTab } from './OrdersTab';

test('scrolls to the wanted group, which must not grow meanwhile: it is open from the beginning', async () => {
  const groups = ['EURUSD', 'GBPUSD'].map((symbol, id) => ({ symbol, records: [trade({ id, symbol, type: 'buyLimit' })] }));
  const expanded = new BehaviorSubject<ReadonlySet<string>>(new Set());
  const orders = {
    states: new BehaviorSubject(CustomState.initial({ data: { orders: groups } })),
    isLive$: new BehaviorSubject(true),
    isWhole$: new BehaviorSubject(true),
    expanded: { orders: expanded },
  };
  const services = accountServices(
    [OrdersStore, orders],
    [SymbolsService, { categories: new BehaviorSubject([]), find: () => undefined }],
    [QuoteBook, { subscribe: () => () => undefined, read: () => undefined }],
  );
  const scroll = vi.spyOn(Element.prototype, 'scrollIntoView');
  const opened = vi.fn();
  new MutationObserver(opened).observe(document.body, { subtree: true, attributes: true, attributeFilter: ['data-open'] });
  const nothing = () => undefined;
  const leave = await showPage(
    <OrdersTab kind="orders" isReadOnly={false} symbolToShow="GBPUSD" onOpen={nothing} onEnd={nothing} onTrade={nothing} />,
    services,
  );
  await vi.waitFor(() => expect(scroll.mock.contexts).toEqual([document.querySelector('[data-symbol=GBPUSD]')]));
  expect(opened).not.toHaveBeenCalled();
  expect([...expanded.value]).toEqual(['GBPUSD']);
  expect([...document.querySelectorAll('[aria-expanded]')].map((each) => each.getAttribute('aria-expanded'))).toEqual(['false', 'true']);
  leave();
});
