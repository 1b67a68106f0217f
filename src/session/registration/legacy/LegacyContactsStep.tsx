import type { ReactNode } from 'react';
import { useService } from '../../../core/services';
import { useForm } from '../../../design/form/useForm';
import { useTexts } from '../../../l10n/useTexts';
import { Countries } from '../../../platform/countries/countries';
import { ContactField } from '../../contact/ContactField';
import { type ContactForm, useLikelyCountry } from '../../contact/contactForm';
import { normalizeEmail } from '../../contact/email';
import { NewPasswordField } from '../../pieces/NewPasswordField';
import { longestPassword } from '../../pieces/passwordRules';
import { guessServedCountry, withPhoneError } from '../contactFields';
import styles from '../LegacyStep.module.css';
import { ReferralCode } from '../ReferralCode';
import { RegistrationForm } from '../RegistrationForm';
import type { StepFrame } from '../RegistrationScreen';
import { useFieldReports } from '../useFieldReports';
import { useRegistration } from '../useRegistration';
import { useRegistrationChecks } from '../useRegistrationChecks';

interface Props {
  readonly frame: StepFrame;
  readonly logIn: ReactNode;
  readonly send: () => Promise<void>;
}

export function LegacyContactsStep({ frame, logIn, send }: Props) {
  const registration = useRegistration();
  const countries = useService(Countries);
  const { t } = useTexts();
  const checks = useRegistrationChecks();
  const { countryIso, phone, email, password, referralCode } = registration.input;
  const form = useFieldReports(
    useForm({
      start: { countryIso, phone, email, password, referralCode },
      onChange: (typed) => registration.keep(typed),
      checks: { phone: checks.phone, email: checks.email, password: checks.password },
      send: (typed) => {
        form.change({ email: normalizeEmail(typed.email) });
        return send();
      },
    }),
  );
  const contact = (provider: 'phone' | 'email'): ContactForm => ({ ...form, values: { ...form.values, provider } });
  useLikelyCountry(contact('phone'), () => guessServedCountry(countries));

  return (
    <RegistrationForm {...frame} form={form} submit={t('registration_phone_email_password_confirm_button_title')}>
      <div className={styles.step}>
        <ContactField form={withPhoneError(contact('phone'), checks.phoneCountry(form.values))} enterKeyHint="next" isNew />
        <ContactField form={contact('email')} enterKeyHint="next" isNew />
        <NewPasswordField
          label={t('registration_password_label')}
          userName={form.values.email}
          maxLength={longestPassword}
          enterKeyHint="done"
          {...form.field('password')}
        />
        <ReferralCode field={form.field('referralCode')} />
        <p className={styles.note}>{logIn}</p>
      </div>
    </RegistrationForm>
  );
}
