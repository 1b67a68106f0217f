// @vitest-environment happy-dom
import { useState } from 'react';
import { expect, it } from 'vitest';
import { showPage } from '../../testing/showPage';
import { typeText } from '../../testing/typeText';
import { AmountInput } from './AmountInput';

let last = '';
function Field() {
  const [value, setValue] = useState('');
  last = value;
  return <AmountInput id="amount" value={value} onChange={setValue} isWrong={false} />;
}

it.each([
  ['12,345.67', '12345.67'],
  ['2,000', '2000'],
  ['٢٬٠٠٠', '2000'],
  ['١٢٣٤٫٥٠', '1234.50'],
  ['2.50', '2.50'],
])('reads %j, typed character by character, as %j', async (text, number) => {
  const leave = await showPage(<Field />);
  await typeText(document.querySelector('input') as HTMLInputElement, text);
  leave();
  expect(last).toBe(number);
});
