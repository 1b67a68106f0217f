import { fetchCatalogue } from '../../src/l10n/catalogues';
import { Texts } from '../../src/l10n/texts';

const texts = new Texts({ fetchCatalogue, brand: 'qrv', settings: {} });
await texts.use({ language: 'en' });
await texts.loadRichMessages();

const lookups: Readonly<Record<string, (i: number) => string>> = {
  'with arguments': (i) => texts.text('validation_error_min_max_restriction', { min: i, max: 10 }),
  'with a plural': (i) => texts.text('interest_page_trading_volume_lots', { count: i }),
  'without arguments': () => texts.text('start_description'),
};

/** Milliseconds for 10,000 lookups, the median of several rounds. */
function measure(lookup: (i: number) => string): number {
  const times = Array.from({ length: 9 }, () => {
    const start = performance.now();
    for (let i = 0; i < 10_000; i++) lookup(i);
    return performance.now() - start;
  });
  return times.sort((a, b) => a - b)[4] ?? 0;
}

Object.assign(window, { bench: Object.entries(lookups).map(([name, lookup]) => [name, measure(lookup)]) });
