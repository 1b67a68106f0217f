// @vitest-environment happy-dom
import { act, useState } from 'react';
import { expect, it } from 'vitest';
import { showPage } from '../../testing/showPage';
import { typeText } from '../../testing/typeText';
import { AmountInput } from './AmountInput';

let last = '';
function Field({ digits }: { readonly digits: number }) {
  const [value, setValue] = useState('');
  last = value;
  return <AmountInput id="amount" value={value} digits={digits} onChange={setValue} isWrong={false} />;
}

it.each([
  ['12,345.67', '12345.67'],
  ['2,000', '2000'],
  ['٢٬٠٠٠', '2000'],
  ['١٢٣٤٫٥٠', '1234.50'],
  ['๕๐๐', '500'],
  ['1250·50', '1250.50'],
  ['2.50', '2.50'],
  ['2.505', '2.50'],
  ['12.345', '12.345', 3],
  ['12,345', '12345', 3],
  ['12,34', '12.34', 3],
])('reads %j, typed character by character, as %j', async (text, number, digits = 2) => {
  const leave = await showPage(<Field digits={digits} />);
  await typeText(document.querySelector('input') as HTMLInputElement, text);
  leave();
  expect(last).toBe(number);
});

it('leaves digits as they are while an input method composes them', async () => {
  const leave = await showPage(<Field digits={2} />);
  const input = document.querySelector('input') as HTMLInputElement;
  const end = () => act(() => input.dispatchEvent(new CompositionEvent('compositionend', { bubbles: true })));
  await typeText(input, '１250', 0, true);
  expect([input.value, last]).toEqual(['１250', '1250']);
  end();
  input.focus();
  await typeText(input, '3', 1, true);
  expect([input.value, input.selectionStart]).toEqual(['13,250', 2]);
  end();
  await typeText(input, ',', undefined, true);
  end();
  await typeText(input, '5', undefined, true);
  expect([input.value, last]).toEqual(['13,250.5', '13250.5']);
  leave();
});

it('keeps a typed separator while an input method composes digits before it', async () => {
  const leave = await showPage(<Field digits={2} />);
  const input = document.querySelector('input') as HTMLInputElement;
  await typeText(input, '70,5');
  await typeText(input, '123', 0, true);
  leave();
  expect(last).toBe('12370.5');
});
