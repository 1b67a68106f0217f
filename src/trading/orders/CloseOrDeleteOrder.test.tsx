// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { toasts } from '../../design/feedback/toasts';
import { accountServices } from '../../testing/accountServices';
import { FakeTradingHub, trade } from '../../testing/fakeTradingHub';
import { showPage } from '../../testing/showPage';
import { testAccount } from '../../testing/testAccount';
import { testOrders } from '../../testing/testOrders';
import { LiveProfits } from '../model/liveProfits';
import { OrderActions } from '../model/orderActions';
import { OrdersStore } from '../model/ordersStore';
import { SymbolsService } from '../model/symbols/symbolsService';
import { CloseOrDeleteOrder } from './CloseOrDeleteOrder';

test('shows the result of a trade that its stop loss closed after a failed attempt', async () => {
  const hub = new FakeTradingHub();
  hub.open = { A: [trade({ id: 5 })] };
  hub.answer = async (call) => {
    if (call.startsWith('close')) throw new Error('Refused');
  };
  const { orders, actions } = testOrders(hub, { read: () => undefined });
  await vi.waitFor(() => expect(orders.find(5)).toBeDefined());
  const container = accountServices(
    [OrdersStore, orders],
    [OrderActions, actions],
    [SymbolsService, { find: () => undefined }],
    [LiveProfits, { read: () => undefined, readPart: () => undefined, subscribe: () => () => undefined }],
  );
  const shown = vi.spyOn(toasts, 'show');
  const onClose = vi.fn();
  await showPage(<CloseOrDeleteOrder account={testAccount({ id: 'A' })} asked={orders.find(5)} onClose={onClose} />, container);

  const confirm = [...document.querySelectorAll('button')].find(({ textContent }) => textContent === 'Confirm');
  await act(async () => confirm?.click());
  expect(hub.calls).toContain('close A 5 0.1');
  expect(onClose).not.toHaveBeenCalled();
  const order = trade({ id: 5, state: 'closedNormal', closeTime: new Date() });
  await act(async () => hub.events.next({ accountId: 'A', type: 'orderDeleted', order }));
  await vi.waitFor(() => expect(shown.mock.calls.map(([{ text }]) => text)).toContain('Trade closed'));
  expect(onClose).toHaveBeenCalledWith(5);
});
