import { renderToStaticMarkup } from 'react-dom/server';
import { expect, it, vi } from 'vitest';
import { MaskedText } from './MaskedText';

vi.mock('../../l10n/useTexts', () => ({ useTexts: () => ({ t: () => 'hidden' }) }));

it.each([
  ['Profit: $****', 'Profit: hidden'],
  ['盈利：$****', '盈利：hidden'],
  ['−$****', '−hidden'],
])('%s is read as %s', (text, spoken) => {
  expect(renderToStaticMarkup(<MaskedText>{text}</MaskedText>)).toContain(`>${spoken}</span>`);
});
