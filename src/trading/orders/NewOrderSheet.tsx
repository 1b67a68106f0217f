import { useEffect, useEffectEvent, useState } from 'react';
import type { TradingAccount } from '../../accounts/model/account';
import { AccountsService } from '../../accounts/model/accountsService';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useHolder, useHolderState } from '../../core/state/useHolder';
import { useIsMounted } from '../../core/state/useIsMounted';
import { useOpenings } from '../../design/layers/useOpenings';
import { Analytics } from '../../platform/analytics/analytics';
import { OrderActions } from '../model/orderActions';
import type { OrderTerms, Side } from '../model/orderRules';
import { QuoteBook } from '../model/quotes/quoteBook';
import { MarketStatus } from '../model/symbols/marketStatus';
import type { TradingSymbol } from '../model/symbols/symbol';
import { TradingHubKey } from '../model/tradingHub';
import { NewOrderForm } from './NewOrderForm';
import { draftOf, NewOrderHolder, type OrderDraft } from './newOrderHolder';

interface Props {
  readonly account: TradingAccount;
  readonly symbol: TradingSymbol;
  readonly terms: OrderTerms;
  readonly side: Side;
  /** Restored when the sheet opens. */
  readonly start: OrderDraft | undefined;
  /** Called with every change by the user, and with nothing while the order is sent. */
  readonly onDraft: (draft: OrderDraft | undefined) => void;
  readonly isOpen: boolean;
  readonly onClose: () => void;
}

export function NewOrderSheet(props: Props) {
  const openings = useOpenings(props.isOpen);
  const [lastGone, setLastGone] = useState(props.isOpen ? undefined : openings);
  // Unmounted while closed, so that nothing follows the prices. Opened again while closing or for
  // the other side, the sheet starts a new order.
  return (
    (props.isOpen || lastGone !== openings) && <Content key={`${props.side} ${openings}`} {...props} onGone={() => setLastGone(openings)} />
  );
}

function Content({ account, symbol, terms, side, start, onDraft, isOpen, onClose, onGone }: Props & { readonly onGone: () => void }) {
  const services = {
    accounts: useService(AccountsService),
    hub: useService(TradingHubKey),
    marketStatus: useService(MarketStatus),
    quotes: useService(QuoteBook),
    actions: useService(OrderActions),
    log: useService(Loggers).get('flowTrading'),
  };
  const analytics = useService(Analytics);
  const navigation = useService(NavigationKey);
  const isMounted = useIsMounted();
  const setup = useHolder(
    () =>
      new NewOrderHolder({
        ...services,
        account,
        symbol,
        terms,
        side,
        draft: start,
        reports: {
          onSend: () => {
            if (!account.isDemo) analytics.logEvent('order_submitted');
          },
          onPlaced: () => {
            // The user may be filling in another order.
            if (isMounted.current) onClose();
          },
        },
      }),
  );

  const { data } = useHolderState(setup);
  // Compared as text, because prices change the state many times a second.
  const draft = data && (data.placing ? '' : JSON.stringify(draftOf(data)));
  const keep = useEffectEvent((text: string) => isOpen && onDraft(text ? JSON.parse(text) : undefined));
  useEffect(() => {
    if (draft !== undefined) keep(draft);
  }, [draft]);
  return (
    data && (
      <NewOrderForm
        {...{ setup, data, account, isOpen, onClose, onGone }}
        onDeposit={() => navigation.push(routes.deposits.location({ accountId: account.id }))}
      />
    )
  );
}
