// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { BehaviorSubject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { Container } from '../../core/container';
import { Services } from '../../core/services';
import { type FormControl, useForm } from '../../design/form/useForm';
import { Countries } from '../../platform/countries/countries';
import type { Country } from '../../platform/countries/country';
import { ContactField } from './ContactField';
import type { ContactValues } from './contactForm';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
vi.mock('../../l10n/useTexts', () => ({ useTexts: () => ({ t: String, message: String }) }));
vi.mock('../../design/icons/Flag', () => ({ Flag: () => null }));

const known = Object.entries({ GB: '44', KZ: '7', RU: '7' }).map(
  ([shortCode, phoneCode], id): Country => ({
    id,
    name: shortCode,
    localName: undefined,
    shortCode,
    longCode: shortCode,
    phoneCode,
    blocked: false,
  }),
);
const container = new Container();
const countries = {
  list: new BehaviorSubject(known),
  isMissing$: new BehaviorSubject(false),
  load: async () => undefined,
  byIso: (code: string) => known.find(({ shortCode }) => shortCode === code),
};
container.singleton(Countries, () => countries as unknown as Countries);

let form: FormControl<ContactValues>;

function Page() {
  form = useForm<ContactValues>({ start: { provider: 'phone', phone: '', countryIso: '', email: '' }, send: () => undefined });
  return <ContactField form={form} enterKeyHint="next" isSwitchable />;
}

async function open(): Promise<(text: string) => void> {
  const page = document.body.appendChild(document.createElement('div'));
  await act(async () =>
    createRoot(page).render(
      <Services container={container}>
        <Page />
      </Services>,
    ),
  );
  await act(() => vi.dynamicImportSettled());
  const field = page.querySelector('input');
  return (text) => {
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(field, text);
    field?.dispatchEvent(new InputEvent('input', { bubbles: true }));
  };
}

it('keeps the detected country when it arrives during typing', async () => {
  const type = await open();
  await act(async () => {
    form.change({ countryIso: 'GB' });
    type('7');
  });
  expect(form.values).toMatchObject({ phone: '7', countryIso: 'GB' });
});

it('finds the country of a number that is typed with its code, digit by digit', async () => {
  const type = await open();
  const seen = [];
  for (const text of ['+', '+7', '7', '70', '705']) {
    await act(async () => type(text));
    seen.push(form.values.countryIso);
  }
  expect(seen).toEqual(['', 'RU', 'RU', 'RU', 'KZ']);
  expect(form.values.phone).toBe('705');
});

it.each([
  ['a', 'a'],
  ['1234567@', '12345678', '1234 567', '1234 567@'],
  ['', 'Tel. 07700 900123'],
  ['', '07700 900123 Alex'],
  ['', '07700 900123Alex'],
])('opens the e-mail form with "%s" after %j', async (email, ...texts) => {
  const type = await open();
  await act(async () => form.change({ countryIso: 'GB' }));
  for (const text of texts) await act(async () => type(text));
  expect(form.values).toMatchObject({ provider: email ? 'email' : 'phone', email });
});

it.each(['77a', '12345678@', '07700900123@', '+7705a', '1-2@'])('opens the e-mail form with %s as it was typed', async (address) => {
  const type = await open();
  await act(async () => form.change({ countryIso: 'GB' }));
  for (const key of address) await act(async () => type(`${document.body.lastElementChild?.querySelector('input')?.value}${key}`));
  expect(form.values).toMatchObject({ provider: 'email', email: address });
});
