import { type FormEvent, useEffect, useRef, useState } from 'react';
import { Loggers } from '../../core/loggers';
import { NavigationKey } from '../../core/navigation';
import type { PageProps } from '../../core/route';
import { routes } from '../../core/routes';
import { useService } from '../../core/services';
import { useHolder, useHolderState } from '../../core/useHolder';
import { Button } from '../../design/controls/Button';
import { TaggedText } from '../../design/controls/TaggedText';
import { useSwipe } from '../../design/controls/useSwipe';
import { StateView } from '../../design/feedback/StateView';
import { TextField } from '../../design/fields/TextField';
import { useValidation } from '../../design/fields/useValidation';
import { Screen } from '../../design/page/Screen';
import { useTexts } from '../../l10n/useTexts';
import { Analytics } from '../../platform/analytics/analytics';
import { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import { Countries } from '../../platform/countries/countries';
import { ContactField } from '../contact/ContactField';
import { ContactSwitch } from '../contact/ContactSwitch';
import { useContact } from '../contact/useContact';
import { AuthService } from '../model/authService';
import styles from './LoginPage.module.css';
import { type LoginEvent, LoginHolder, type LoginModel } from './loginHolder';
import { LoginInputCache } from './loginInputCache';
import { readCountryIso } from './readCountryIso';

export function LoginPage({ params }: PageProps<typeof routes.login>) {
  const session = useService(AuthService);
  const countries = useService(Countries);
  const cache = useService(LoginInputCache);
  const navigation = useService(NavigationKey);
  const analytics = useService(Analytics);
  const configuration = useService(RemoteConfiguration);
  const loggers = useService(Loggers);
  const { t } = useTexts();
  const holder = useHolder(() => {
    const { loginType: provider, phone, email, countryOfResidence } = params;
    const start = { provider, phone, email, countryIso: readCountryIso(countryOfResidence) };
    const guess = async () => (await countries.guess({ excludeBlocked: true }))?.shortCode;
    return new LoginHolder(start, session, guess, cache, navigation, analytics, loggers.get('flowAuth'));
  });
  const state = useHolderState(holder);
  const { add } = holder;
  useEffect(() => void add({ type: 'InitLoginEvent' }), [add]);

  const register = (): void => {
    analytics.logEvent('register_clicked', { flow_initiated_from: 'Login screen' });
    if (configuration.bool('show_legacy_start_page')) void navigation.push(routes.registration.location());
    else navigation.replace(routes.registration.location());
  };

  return (
    <StateView state={state}>
      {(model) => (
        <LoginForm
          model={model}
          countries={countries}
          add={add}
          onBack={() => navigation.pop()}
          onRegister={register}
          title={t('log_in_title_appbar')}
        />
      )}
    </StateView>
  );
}

interface FormProps {
  readonly title: string;
  readonly model: LoginModel;
  readonly countries: Countries;
  readonly add: (event: LoginEvent) => unknown;
  readonly onBack: () => void;
  readonly onRegister: () => void;
}

function LoginForm({ title, model, countries, add, onBack, onRegister }: FormProps) {
  const { t } = useTexts();
  const [password, setPassword] = useState('');
  const passwordInput = useRef<HTMLInputElement>(null);
  const swipe = useSwipe((step) => add({ type: 'SelectLoginMethodEvent', provider: step === 1 ? 'email' : 'phone' }));
  const refused = t('login_password_validation_incorrect_hint');

  const contact = useContact(model, countries, {
    missing: t('login_email_validation_empty_hint'),
    invalid: t('login_email_validation_incorrect_hint'),
  });
  const typedPassword = useValidation(password, (value) => (value ? undefined : t('login_password_validation_empty_hint')));

  const submit = (event: FormEvent): void => {
    event.preventDefault();
    const isContactGood = contact.check();
    const isPasswordGood = typedPassword.check();
    if (!isContactGood || !isPasswordGood) return;
    passwordInput.current?.blur();
    if (model.provider === 'email') add({ type: 'ChangeEmailLoginEvent', email: contact.value });
    add({ type: 'SubmitLoginEvent', login: contact.value, password });
  };

  return (
    <form className={styles.form} onSubmit={submit} noValidate>
      <Screen
        title={title}
        onBack={onBack}
        footer={
          <>
            <p className={styles.note}>
              <TaggedText text={t('login_dont_have_account_note')} onLink={onRegister} />
            </p>
            <Button type="submit" isBusy={model.isBusy}>
              {t('log_in_button')}
            </Button>
          </>
        }
      >
        <ContactSwitch label={title} value={model.provider} onChange={(provider) => add({ type: 'SelectLoginMethodEvent', provider })} />
        <div className={styles.fields}>
          <div className={styles.method} data-method={model.provider} {...swipe}>
            <ContactField
              checked={contact}
              countries={countries}
              onPhone={(phone, countryIso) => add({ type: 'ChangePhoneLoginEvent', phone, countryIso })}
              onEmail={(email) => add({ type: 'ChangeEmailLoginEvent', email })}
              refusal={model.errors.login ? refused : undefined}
              enterKeyHint="next"
            />
          </div>
          <TextField
            label={t('login_password_field')}
            value={password}
            onChange={(text) => {
              setPassword(text);
              add({ type: 'ChangePasswordLoginEvent' });
            }}
            type="password"
            autoComplete="current-password"
            enterKeyHint="go"
            name="password"
            inputRef={passwordInput}
            {...typedPassword.field}
            error={model.errors.password ? refused : typedPassword.field.error}
          />
          <span className={styles.forgot}>
            <Button variant="text" onPress={() => add({ type: 'ForgotPasswordLoginEvent' })}>
              {t('login_forgot_password_link')}
            </Button>
          </span>
        </div>
      </Screen>
    </form>
  );
}
