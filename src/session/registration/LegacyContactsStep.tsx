import type { ReactNode } from 'react';
import { useService } from '../../core/services';
import { Button } from '../../design/controls/Button';
import { Form } from '../../design/form/Form';
import { useForm } from '../../design/form/useForm';
import { useTexts } from '../../l10n/useTexts';
import { Countries } from '../../platform/countries/countries';
import { ContactField } from '../contact/ContactField';
import { type ContactForm, useLikelyCountry } from '../contact/contactForm';
import { normalizeEmail } from '../contact/email';
import styles from './LegacyStep.module.css';
import { NewPasswordField } from './NewPasswordField';
import { ReferralCode } from './ReferralCode';
import { RegistrationScreen, type StepFrame } from './RegistrationScreen';
import { Registration } from './registration';
import { useFieldReports } from './useFieldReports';
import { useRegistrationChecks } from './useRegistrationChecks';

interface Props {
  readonly frame: StepFrame;
  readonly logIn: ReactNode;
  readonly send: () => Promise<void>;
}

export function LegacyContactsStep({ frame, logIn, send }: Props) {
  const registration = useService(Registration);
  const countries = useService(Countries);
  const { t } = useTexts();
  const checks = useRegistrationChecks();
  const { countryIso, phone, email, password, referralCode } = registration.input;
  const form = useForm({
    start: { countryIso, phone, email, password, referralCode },
    // One country stands for phone and residence.
    onChange: (typed) => registration.keep({ ...typed, ...(typed.countryIso && { residenceIso: typed.countryIso }) }),
    checks: { phone: checks.phone, email: checks.email, password: checks.password },
    send: (typed) => {
      form.change({ email: normalizeEmail(typed.email) });
      return send();
    },
  });
  const field = useFieldReports(form);
  const contact = (provider: 'phone' | 'email'): ContactForm => ({ values: { ...form.values, provider }, change: form.change, field });
  useLikelyCountry(contact('phone'), async () => (await countries.guess({ excludeBlocked: true }))?.shortCode);

  return (
    <Form form={form} className={styles.form}>
      <RegistrationScreen
        {...frame}
        footer={
          <Button type="submit" isBusy={form.isBusy}>
            {t('registration_phone_email_password_confirm_button_title')}
          </Button>
        }
      >
        <div className={styles.step}>
          <ContactField form={contact('phone')} countries={countries} enterKeyHint="next" />
          <ContactField form={contact('email')} countries={countries} enterKeyHint="next" />
          <NewPasswordField {...field('password')} />
          <ReferralCode field={field('referralCode')} />
          <p className={styles.note}>{logIn}</p>
        </div>
      </RegistrationScreen>
    </Form>
  );
}
