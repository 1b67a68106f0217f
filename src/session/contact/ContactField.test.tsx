// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { BehaviorSubject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { type FormControl, useForm } from '../../design/form/useForm';
import type { Countries } from '../../platform/countries/countries';
import type { Country } from '../../platform/countries/country';
import { ContactField } from './ContactField';
import type { ContactValues } from './contactForm';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
vi.mock('../../l10n/useTexts', () => ({ useTexts: () => ({ t: String, message: String }) }));
vi.mock('../../design/icons/Flag', () => ({ Flag: () => null }));

const britain: Country = {
  id: 826,
  name: 'United Kingdom',
  localName: undefined,
  shortCode: 'GB',
  longCode: 'GBR',
  phoneCode: '44',
  blocked: false,
};
const countries = {
  list: new BehaviorSubject([britain]),
  isMissing$: new BehaviorSubject(false),
  load: async () => undefined,
  byIso: (code: string) => (code === 'GB' ? britain : undefined),
} as unknown as Countries;

let form: FormControl<ContactValues>;

function Page() {
  form = useForm<ContactValues>({ start: { provider: 'phone', phone: '', countryIso: '', email: '' }, send: () => undefined });
  return <ContactField form={form} countries={countries} enterKeyHint="next" />;
}

it('keeps the detected country when it arrives during typing', async () => {
  const page = document.body.appendChild(document.createElement('div'));
  await act(async () => createRoot(page).render(<Page />));
  await act(() => vi.dynamicImportSettled());
  const field = page.querySelector('input');
  await act(async () => {
    form.change({ countryIso: 'GB' });
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(field, '7');
    field?.dispatchEvent(new InputEvent('input', { bubbles: true }));
  });
  expect(form.values).toMatchObject({ phone: '7', countryIso: 'GB' });
});
