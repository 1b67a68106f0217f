import { createRoot } from 'react-dom/client';
import { Container } from '../../src/core/container';
import { Loggers } from '../../src/core/log/loggers';
import { Services } from '../../src/core/services';
import english from '../../src/l10n/messages/en.json';
import { Texts } from '../../src/l10n/texts';
import { TextsProvider } from '../../src/l10n/useTexts';
import { ChartView } from '../../src/trading/charts/ChartView';
import { CandleChartRepository } from '../../src/trading/charts/model/candleChartRepository';
import { QuoteBook } from '../../src/trading/model/quotes/quoteBook';
import { appHub } from '../common/appHub';
import { candles } from './market';

const symbol = {
  id: 1,
  name: 'EURUSD',
  baseName: 'EURUSD',
  digits: 5,
  description: { l10NKey: '', defaultValue: 'Euro vs US Dollar' },
  iconUrl: undefined,
};
const settings = { period: 1, volHidden: false, mainState: 'MA', secondaryState: 'MACD' };

/** The app's chart with the app's trading hub. */
export async function openAppChart(root: HTMLElement): Promise<void> {
  const texts = new Texts({ fetchCatalogue: async () => english, brand: 'qrv', settings: {} });
  await texts.use({ language: 'en' });
  const loggers = new Loggers({ common: 'none' }, []);
  const history = candles.map(({ timestamp, ...prices }) => ({ timeStamp: new Date(timestamp).toISOString(), ...prices })).reverse();

  const container = new Container();
  container.singleton(Loggers, () => loggers);
  container.singleton(QuoteBook, () => new QuoteBook());
  container.singleton(
    CandleChartRepository,
    () =>
      new CandleChartRepository({
        client: { send: async (request, read) => read(request.query?.Offset === 0 ? history : []) },
        hub: appHub(container.get(QuoteBook), loggers.get('flowTrading')),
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
}
