import { useEffect, useState } from 'react';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { PhoneNumberField } from '../../design/fields/PhoneNumberField';
import { TextField } from '../../design/fields/TextField';
import { phoneValueOf } from '../../l10n/phone';
import { useTexts } from '../../l10n/useTexts';
import { Countries } from '../../platform/countries/countries';
import type { ContactForm } from './contactForm';

interface Props {
  readonly form: ContactForm;
  readonly isDisabled?: boolean | undefined;
  readonly isCountryFixed?: boolean | undefined;
  readonly enterKeyHint: 'next' | 'send';
  /** New users get autofill for their address, others for their user name. */
  readonly isNew?: boolean | undefined;
  /** The user can choose between both contacts. An e-mail address in the phone field then chooses the other one. */
  readonly isSwitchable?: boolean | undefined;
}

export function ContactField({ form, isDisabled, isCountryFixed, enterKeyHint, isNew, isSwitchable }: Props) {
  const countries = useService(Countries);
  const { t } = useTexts();
  const isMissing = useValue(countries.isMissing$);
  useEffect(() => {
    // The field offers a retry.
    countries.load().catch(() => undefined);
  }, [countries]);
  const [isTypingEmail, setTypingEmail] = useState(false);
  const switchToEmail = (email: string): void => {
    setTypingEmail(true);
    form.change({ provider: 'email', email });
  };
  const { provider, phone, countryIso } = form.values;
  const country = countries.byIso(countryIso);
  return provider === 'phone' ? (
    <PhoneNumberField
      {...form.field('phone')}
      value={phoneValueOf(phone, country?.phoneCode)}
      country={country}
      countries={countries.list.value}
      // A country that was detected while typing is kept.
      onChange={({ nationalNumber }, chosen) => form.change({ phone: nationalNumber, ...(chosen && { countryIso: chosen.shortCode }) })}
      onRetry={isMissing ? () => countries.load() : undefined}
      isDisabled={isDisabled}
      isCountryFixed={isCountryFixed}
      onEmail={isSwitchable ? switchToEmail : undefined}
      autoComplete={isNew ? 'tel-national' : 'username'}
    />
  ) : (
    <TextField
      label={t('chat_form_email')}
      type="email"
      autoComplete={isNew ? 'email' : 'username'}
      enterKeyHint={enterKeyHint}
      isDisabled={isDisabled}
      // Password managers fill in the address without the focus, and the password right after it. The keyboard's "next" key ends what an
      // input method composes, and the user goes on with the password.
      autoFocus={isTypingEmail && document.activeElement?.getAttribute('name') === 'phone'}
      {...form.field('email')}
    />
  );
}
