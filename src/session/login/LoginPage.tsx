import { useEffect } from 'react';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useHolder } from '../../core/state/useHolder';
import { Button } from '../../design/controls/Button';
import { TextField } from '../../design/fields/TextField';
import { Form } from '../../design/form/Form';
import { SubmitButton } from '../../design/form/SubmitButton';
import { useForm } from '../../design/form/useForm';
import { useSwipe } from '../../design/paging/useSwipe';
import { TaggedText } from '../../design/text/TaggedText';
import { useTexts } from '../../l10n/useTexts';
import { Analytics } from '../../platform/analytics/analytics';
import { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import { Countries } from '../../platform/countries/countries';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import { ContactField } from '../contact/ContactField';
import { ContactSwitch } from '../contact/ContactSwitch';
import { loginOf, useContactChecks, useLikelyCountry } from '../contact/contactForm';
import { normalizeEmail } from '../contact/email';
import { handedContact } from '../contact/handedContact';
import { AuthService } from '../model/authService';
import { UserNotFoundException, WrongPasswordException } from '../model/sessionFailures';
import styles from './LoginPage.module.css';
import { LoginHolder } from './loginHolder';
import { LoginInputCache } from './loginInputCache';
import { readCountryIso } from './readCountryIso';

export function LoginPage({ params, extra }: PageProps<typeof routes.login>) {
  const known = handedContact(extra);
  const session = useService(AuthService);
  const countries = useService(Countries);
  const cache = useService(LoginInputCache);
  const navigation = useService(NavigationKey);
  const analytics = useService(Analytics);
  const configuration = useService(RemoteConfiguration);
  const log = useService(Loggers).get('flowAuth');
  const { t } = useTexts();
  const holder = useHolder(() => new LoginHolder({ session, cache, navigation, analytics, log }));

  const contactChecks = useContactChecks(countries, {
    missing: t('login_email_validation_empty_hint'),
    invalid: t('login_email_validation_incorrect_hint'),
  });
  const { typed } = cache;
  const given = {
    provider: params.loginType,
    phone: known.phone ?? params.phone ?? typed?.phone ?? '',
    countryIso: known.countryIso ?? readCountryIso(params.countryOfResidence) ?? typed?.countryIso ?? '',
    email: known.email ?? params.email ?? typed?.email ?? '',
  };
  // After a reload and on the way back, the input comes before what the page was opened with.
  const isSamePage = !navigation.isOpened && typed?.link === location.search;
  const form = useForm({
    start: { ...(isSamePage ? typed : given), password: '' },
    // Both belong to the refused login, and either may have been the wrong one.
    onChange: (changed) => 'provider' in changed || form.forgive(),
    checks: { ...contactChecks, password: (typed) => (typed ? undefined : t('login_password_validation_empty_hint')) },
    send: async (values) => {
      if (values.provider === 'email') form.change({ email: normalizeEmail(values.email) });
      const login = await loginOf(values, countries);
      await holder.send({ type: 'SubmitLoginEvent', provider: values.provider, login, password: values.password });
    },
    refusals: (error, { provider }) => {
      const isRefused = error instanceof WrongPasswordException || error instanceof UserNotFoundException;
      return isRefused ? { [provider]: error.l10n, password: error.l10n } : undefined;
    },
  });
  useEffect(() => cache.keep(form.values), [cache, form.values]);
  useLikelyCountry(form, async () => (await countries.guess())?.shortCode);
  const swipe = useSwipe((step) => form.change({ provider: step === 1 ? 'email' : 'phone' }));

  const register = (): void => {
    analytics.logEvent('register_clicked', { flow_initiated_from: 'Login screen' });
    if (configuration.bool('show_legacy_start_page')) void navigation.push(routes.registration.location());
    else navigation.replace(routes.registration.location());
  };

  const title = t('log_in_title_appbar');
  const { provider } = form.values;
  return (
    <Form isPage form={form}>
      <SupportScreen
        title={title}
        screenName={`login?typeKey=${provider === 'phone' ? 0 : 1}`}
        footer={
          <>
            <p className={styles.note}>
              <TaggedText text={t('login_dont_have_account_note')} onLink={register} />
            </p>
            <SubmitButton isBusy={form.isBusy}>{t('log_in_button')}</SubmitButton>
          </>
        }
      >
        <ContactSwitch label={title} value={provider} onChange={(chosen) => form.change({ provider: chosen })} />
        <div className={styles.fields} {...swipe}>
          <div className={styles.method} data-method={provider}>
            <ContactField form={form} enterKeyHint="next" isSwitchable />
          </div>
          <TextField
            label={t('login_password_field')}
            type="password"
            autoComplete="current-password"
            enterKeyHint="go"
            {...form.field('password')}
          />
          <span className={styles.forgot}>
            <Button variant="text" onPress={() => holder.add({ type: 'ForgotPasswordLoginEvent', contact: form.values })}>
              {t('login_forgot_password_link')}
            </Button>
          </span>
        </div>
      </SupportScreen>
    </Form>
  );
}
