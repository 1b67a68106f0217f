// @vitest-environment happy-dom
import { act, useState } from 'react';
import { expect, it } from 'vitest';
import { showPage } from '../../testing/showPage';
import { typeText } from '../../testing/typeText';
import { NumericStepperField } from './NumericStepperField';

let last = '';
function Field({ digits }: { readonly digits: number }) {
  const [value, setValue] = useState('');
  last = value;
  return <NumericStepperField label="Price" digits={digits} value={value} onChange={setValue} onStep={() => undefined} />;
}

it.each([
  ['1.50', 0, '1.50'],
  ['39,500.50', 1, '39500.50'],
  ['65,000', 1, '65000'],
  ['65 000', 1, '65000'],
  ['٢٬٣٣٠٫٥٠', 2, '2330.50'],
  ['1.08422', 5, '1.08422'],
  ['12/3', 2, '12.3'],
  ['0。5', 2, '0.5'],
  ['1é5', 2, '15'],
])('passes on %j, typed character by character into a field with %i decimals, as %j', async (text, digits, number) => {
  const leave = await showPage(<Field digits={digits} />);
  await typeText(document.querySelector('input') as HTMLInputElement, text);
  leave();
  expect(last).toBe(number);
});

it('leaves the caret in its place when it refuses or converts a key', async () => {
  const leave = await showPage(<Field digits={2} />);
  const input = document.querySelector('input') as HTMLInputElement;
  await typeText(input, '15');
  await typeText(input, '-', 0);
  expect([input.value, input.selectionStart]).toEqual(['15', 0]);
  await typeText(input, '٢', 1);
  expect([input.value, input.selectionStart]).toEqual(['125', 2]);
  leave();
});

let follow: (limit: string) => void;
function Wrong() {
  const [limit, setLimit] = useState('1.1');
  follow = setLimit;
  return (
    <NumericStepperField label="Price" digits={1} value="2" error={`Below ${limit}`} onChange={() => undefined} onStep={() => undefined} />
  );
}

it('does not change the description of the focused field with every price', async () => {
  const leave = await showPage(<Wrong />);
  const input = document.querySelector('input') as HTMLInputElement;
  const description = () => document.getElementById(input.getAttribute('aria-describedby') ?? '')?.textContent;
  act(() => input.focus());
  act(() => follow('1.2'));
  expect(description()).toBe('Below 1.1');
  act(() => input.blur());
  expect(description()).toBe('Below 1.2');
  leave();
});
