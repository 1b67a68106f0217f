// @vitest-environment happy-dom
import { act, useState } from 'react';
import { expect, it, vi } from 'vitest';
import { phoneValueOf } from '../../l10n/phone';
import { showPage } from '../../testing/showPage';
import { typeText } from '../../testing/typeText';
import type { CountryChoice } from '../options/CountrySheet';
import { PhoneNumberField } from './PhoneNumberField';

const britain: CountryChoice = { name: 'United Kingdom', localName: 'United Kingdom', shortCode: 'GB', phoneCode: '44', blocked: false };

let last = phoneValueOf('');
let load: () => void;
function Field() {
  const [value, setValue] = useState(last);
  const [countries, setCountries] = useState<readonly CountryChoice[]>([]);
  last = value;
  load = () => setCountries([britain]);
  return <PhoneNumberField value={value} onChange={setValue} countries={countries} />;
}

it('takes a number before the countries are loaded, and then finds its code', async () => {
  const leave = await showPage(<Field />);
  await typeText(document.querySelector('input') as HTMLInputElement, '+447700900123');
  await act(async () => load());
  leave();
  expect(last).toEqual(phoneValueOf('7700900123', '44'));
});

it('leaves what an input method composes as it is, and takes it for an e-mail address afterwards', async () => {
  const addresses: string[] = [];
  const leave = await showPage(
    <PhoneNumberField
      value={phoneValueOf('7700900', '44')}
      onChange={() => undefined}
      countries={[britain]}
      onEmail={(address) => addresses.push(address)}
    />,
  );
  await act(() => vi.dynamicImportSettled());
  const input = document.querySelector('input') as HTMLInputElement;
  await typeText(input, 'alex', undefined, true);
  expect([input.value, addresses]).toEqual(['7700 900alex', []]);
  act(() => input.dispatchEvent(new CompositionEvent('compositionend', { bubbles: true })));
  expect(addresses).toEqual(['7700900alex']);
  leave();
});
