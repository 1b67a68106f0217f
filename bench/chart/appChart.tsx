import { createRoot } from 'react-dom/client';
import { BehaviorSubject, Subject } from 'rxjs';
import { Container } from '../../src/core/container';
import { Loggers } from '../../src/core/loggers';
import { Services } from '../../src/core/services';
import english from '../../src/l10n/messages/en.json';
import { Texts } from '../../src/l10n/texts';
import { TextsProvider } from '../../src/l10n/useTexts';
import { ChartView } from '../../src/trading/charts/ChartView';
import { CandleChartRepository } from '../../src/trading/charts/candleChartRepository';
import type { ChartCandle } from '../../src/trading/charts/candles';
import type { HubConnection, HubEvent } from '../../src/trading/model/tradingHub';
import type { TakeCandle } from './market';

const symbol = { id: 1, name: 'EURUSD', digits: 5, description: { l10NKey: '', defaultValue: 'Euro vs US Dollar' }, iconUrl: undefined };
const settings = { period: 1, volHidden: false, mainState: 'MA', secondaryState: 'MACD' };

/** The app's own chart, from the trading hub's event on. */
export async function openAppChart(root: HTMLElement, candles: readonly ChartCandle[]): Promise<TakeCandle> {
  const texts = new Texts({ fetchCatalogue: async () => english, brand: 'qrv', settings: {} });
  await texts.use({ language: 'en' });
  const loggers = new Loggers({ common: 'none' }, []);
  const events = new Subject<HubEvent>();
  const history = candles.map(({ timestamp, ...prices }) => ({ timeStamp: new Date(timestamp).toISOString(), ...prices })).reverse();

  const container = new Container();
  container.singleton(Loggers, () => loggers);
  container.singleton(
    CandleChartRepository,
    () =>
      new CandleChartRepository({
        client: { send: async (request, read) => read(request.query?.Offset === 0 ? history : []) },
        hub: {
          connection: new BehaviorSubject<HubConnection>({ accountId: '1', state: 'connected' }),
          events,
          subscribeRates: () => () => undefined,
        },
        serverOf: () => '1',
        store: { read: async (_, read) => read(settings), write: async () => undefined },
        userId: () => '1',
        log: loggers.get('flowTrading'),
      }),
  );

  createRoot(root).render(
    <Services container={container}>
      <TextsProvider texts={texts}>
        <ChartView accountId="1" symbol={symbol} />
      </TextsProvider>
    </Services>,
  );
  return ({ timestamp, ...prices }) =>
    events.next({ type: 'rates', accountId: '1', symbol: 'EURUSD', period: 1, candles: [{ time: new Date(timestamp), ...prices }] });
}
