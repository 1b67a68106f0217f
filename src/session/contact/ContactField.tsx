import { useValue } from '../../core/useHolder';
import { PhoneNumberField } from '../../design/fields/PhoneNumberField';
import { TextField } from '../../design/fields/TextField';
import { useTexts } from '../../l10n/useTexts';
import type { Countries } from '../../platform/countries/countries';
import type { CheckedContact } from './useContact';

interface Props {
  readonly checked: CheckedContact;
  readonly countries: Countries;
  readonly onPhone: (phone: string, countryIso: string) => unknown;
  readonly onEmail: (email: string) => unknown;
  /** What the broker had against it. */
  readonly refusal?: string | undefined;
  readonly isDisabled?: boolean | undefined;
  readonly enterKeyHint: 'next' | 'send';
}

export function ContactField({ checked, countries, onPhone, onEmail, refusal, isDisabled, enterKeyHint }: Props) {
  const { t } = useTexts();
  const isMissing = useValue(countries.isMissing);
  const { contact, number, country, field } = checked;
  const error = refusal ?? field.error;
  return contact.provider === 'phone' ? (
    <PhoneNumberField
      name="phone"
      value={number}
      country={country}
      countries={countries.list.value}
      onChange={({ nationalNumber }, chosen) => onPhone(nationalNumber, chosen?.shortCode ?? '')}
      onRetry={isMissing ? () => countries.load() : undefined}
      isDisabled={isDisabled}
      {...field}
      error={error}
    />
  ) : (
    <TextField
      label={t('chat_form_email')}
      value={contact.email}
      onChange={onEmail}
      isDisabled={isDisabled}
      type="email"
      inputMode="email"
      autoComplete="username"
      enterKeyHint={enterKeyHint}
      name="email"
      {...field}
      error={error}
    />
  );
}
