import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useHolder } from '../../core/state/useHolder';
import { Button } from '../../design/controls/Button';
import { Checkbox } from '../../design/fields/Checkbox';
import { CountryField } from '../../design/fields/CountryField';
import { Form } from '../../design/form/Form';
import { SubmitButton } from '../../design/form/SubmitButton';
import { useForm } from '../../design/form/useForm';
import { Flag } from '../../design/icons/Flag';
import { useBackButton } from '../../design/layers/useBackButton';
import { languageFlag, languageName } from '../../l10n/languages';
import { Texts } from '../../l10n/texts';
import { useTexts } from '../../l10n/useTexts';
import { Analytics } from '../../platform/analytics/analytics';
import { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import { Countries } from '../../platform/countries/countries';
import { TermsText } from '../../platform/TermsText';
import { ContactField } from '../contact/ContactField';
import { type ContactForm, useLikelyCountry } from '../contact/contactForm';
import { normalizeEmail } from '../contact/email';
import { InvalidPhoneFailure } from '../contact/invalidPhoneFailure';
import styles from './ContactsPage.module.css';
import { guessServedCountry, withPhoneError } from './contactFields';
import { ContactsHolder } from './contactsHolder';
import { isTaken } from './model/registrationFailures';
import { ProhibitedCountrySheet } from './ProhibitedCountrySheet';
import { ReferralCode } from './ReferralCode';
import { RegistrationScreen } from './RegistrationScreen';
import { useFieldReports } from './useFieldReports';
import { useRegistration } from './useRegistration';
import { useRegistrationChecks } from './useRegistrationChecks';

const foreignPhone = {
  l10NKey: 'phone_of_residence_required',
  defaultValue: 'Enter a valid phone number from your country of residence.',
};

/** First step: contacts and country of residence. */
export function ContactsPage() {
  const registration = useRegistration();
  const countries = useService(Countries);
  const texts = useService(Texts);
  const configuration = useService(RemoteConfiguration);
  const navigation = useService(NavigationKey);
  const analytics = useService(Analytics);
  const log = useService(Loggers).get('flowRegistration');
  const { t, locale } = useTexts();
  /** The phone number has to be from the country of residence. */
  const isBound = configuration.bool('has_to_bind_cor_to_phone_code');
  const holder = useHolder(() => new ContactsHolder({ registration, countries, texts, navigation, analytics, log }));

  const { residenceIso: checkResidence, phoneCountry, phone: checkPhone, email: checkEmail } = useRegistrationChecks();
  const { residenceIso, countryIso, phone, email, referralCode, isAccepted } = registration.input;
  const form = useFieldReports(
    useForm({
      start: { residenceIso, countryIso, phone, email, referralCode, isAccepted },
      onChange: (typed) => registration.keep(typed),
      checks: { residenceIso: checkResidence, phone: checkPhone, email: checkEmail },
      send: (typed) => {
        form.change({ email: normalizeEmail(typed.email) });
        return holder.send({ type: 'SubmitFormEvent' });
      },
      refusals: (error) => (isBound && error instanceof InvalidPhoneFailure ? { phone: foreignPhone } : undefined),
    }),
  );
  const { values, change } = form;
  const contact = (provider: ContactForm['values']['provider']): ContactForm => ({ ...form, values: { ...values, provider } });

  useLikelyCountry(
    {
      ...contact('phone'),
      change: ({ countryIso: likely = '' }) => change({ countryIso: likely, residenceIso: values.residenceIso || likely }),
    },
    () => guessServedCountry(countries),
  );

  const taken = isTaken(form.failure) ? form.failure.contact : undefined;
  // The first step back only dismisses the error about a taken contact.
  const forgive = taken && form.forgive;
  useBackButton(forgive);

  const logIn = (): void => {
    const [goodPhone, goodEmail] = [checkPhone(values.phone, values) === undefined, checkEmail(values.email) === undefined];
    void holder.add({
      type: 'LoginRequestedEvent',
      provider: taken ?? 'phone',
      ...(goodPhone && { phone: values.phone }),
      ...(goodEmail && { email: normalizeEmail(values.email) }),
    });
    // Remembers the step, so that going back returns to this page.
    forgive?.();
  };

  const residence = countries.byIso(values.residenceIso);
  return (
    <Form isPage form={form}>
      <RegistrationScreen
        step={0}
        title={t('registration_page_title_new')}
        onBack={forgive ?? (() => navigation.pop())}
        actions={
          <button
            type="button"
            className={styles.language}
            aria-label={languageName(locale, t)}
            onClick={() => void navigation.push(routes.changeLanguage.location())}
          >
            <Flag country={languageFlag(locale)} />
          </button>
        }
        footer={
          <>
            <SubmitButton variant={taken ? 'outlined' : 'filled'} isBusy={form.isBusy} isDisabled={!values.isAccepted}>
              {t('button_title_continue')}
            </SubmitButton>
            <Button variant={taken ? 'filled' : 'text'} size="large" onPress={logIn}>
              {t('log_in_button')}
            </Button>
          </>
        }
      >
        <CountryField
          label={t('registration_country_of_residence_field_label')}
          title={t('realaccount_residence')}
          countries={countries.list.value.map((country) => ({ ...country, blocked: countries.isProhibited(country) }))}
          isBlockedNoted
          {...form.field('residenceIso')}
          value={residence}
          // An unsupported country is reported at once.
          error={form.field('residenceIso').error ?? (residence && checkResidence(values.residenceIso))}
          onChange={({ shortCode }) => change({ residenceIso: shortCode, ...(isBound && { countryIso: shortCode }) })}
        />
        <ContactField form={withPhoneError(contact('phone'), phoneCountry(values))} isCountryFixed={isBound} enterKeyHint="next" isNew />
        <ContactField form={contact('email')} enterKeyHint="next" isNew />
        <ReferralCode field={form.field('referralCode')} />
        <div className={styles.terms}>
          <Checkbox label={<TermsText text={t('registration_terms_and_conditions_label')} />} {...form.field('isAccepted')} isRequired />
        </div>
      </RegistrationScreen>
      <ProhibitedCountrySheet onLeave={() => navigation.pop()} />
    </Form>
  );
}
