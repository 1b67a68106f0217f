import { type FormEvent, useEffect, useRef, useState } from 'react';
import { Analytics } from '../../app/analytics/analytics';
import { RemoteConfiguration } from '../../app/configuration/remoteConfiguration';
import { Loggers } from '../../app/core/logging/loggers';
import { NavigationKey } from '../../app/core/navigation';
import type { PageProps } from '../../app/core/route';
import { routes } from '../../app/core/routes';
import { useService } from '../../app/core/services';
import { useHolder, useHolderState, useValue } from '../../app/core/useHolder';
import { Countries } from '../../app/countries';
import { Button } from '../../design/controls/Button';
import { Screen } from '../../design/controls/Screen';
import { SegmentSwitch } from '../../design/controls/SegmentSwitch';
import { TaggedText } from '../../design/controls/TaggedText';
import { useSwipe } from '../../design/controls/useSwipe';
import { StateView } from '../../design/feedback/StateView';
import { PhoneNumberField } from '../../design/fields/PhoneNumberField';
import { TextField } from '../../design/fields/TextField';
import { firstError, useValidation } from '../../design/fields/useValidation';
import { phoneFault, phoneValueOf } from '../../l10n/phone';
import { useTexts } from '../../l10n/useTexts';
import { AuthService } from '../authService';
import { isEmail, normalizeEmail } from '../email';
import styles from './LoginPage.module.css';
import { type LoginEvent, LoginHolder, type LoginModel, type LoginProvider } from './loginHolder';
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
  useEffect(() => {
    // The field itself offers another try.
    countries.load().catch(() => undefined);
    void add({ type: 'InitLoginEvent' });
  }, [add, countries]);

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
  useValue(countries.list);
  const isMissing = useValue(countries.isMissing);
  const country = countries.byIso(model.countryIso);
  const [password, setPassword] = useState('');
  const passwordInput = useRef<HTMLInputElement>(null);
  const isPhone = model.provider === 'phone';
  const swipe = useSwipe((step) => add({ type: 'SelectLoginMethodEvent', provider: step === 1 ? 'email' : 'phone' }));
  const refused = t('login_password_validation_incorrect_hint');

  const number = phoneValueOf(model.phone, country?.phoneCode);
  const phone = useValidation(number, (value) => {
    const fault = phoneFault(value);
    return fault && t(fault);
  });
  const email = useValidation(
    model.email,
    firstError(
      (value) => (value.trim() ? undefined : t('login_email_validation_empty_hint')),
      (value) => (isEmail(normalizeEmail(value)) ? undefined : t('login_email_validation_incorrect_hint')),
    ),
  );
  const typedPassword = useValidation(password, (value) => (value ? undefined : t('login_password_validation_empty_hint')));

  const submit = (event: FormEvent): void => {
    event.preventDefault();
    const isLoginGood = (isPhone ? phone : email).check();
    const isPasswordGood = typedPassword.check();
    if (!isLoginGood || !isPasswordGood) return;
    passwordInput.current?.blur();
    const login = isPhone ? number.fullNumber : normalizeEmail(model.email);
    if (!isPhone) add({ type: 'ChangeEmailLoginEvent', email: login });
    add({ type: 'SubmitLoginEvent', login, password });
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
        <SegmentSwitch<LoginProvider>
          label={title}
          options={[
            { value: 'phone', label: t('change_password_page_phone_button') },
            { value: 'email', label: t('change_password_page_email_button') },
          ]}
          value={model.provider}
          onChange={(provider) => add({ type: 'SelectLoginMethodEvent', provider })}
        />
        <div className={styles.fields}>
          <div className={styles.method} data-method={model.provider} {...swipe}>
            {isPhone ? (
              <PhoneNumberField
                name="phone"
                value={number}
                country={country}
                countries={countries.list.value}
                onChange={({ nationalNumber }, chosen) =>
                  add({ type: 'ChangePhoneLoginEvent', phone: nationalNumber, countryIso: chosen?.shortCode ?? '' })
                }
                onRetry={isMissing ? () => countries.load() : undefined}
                {...phone.field}
                error={model.errors.login ? refused : phone.field.error}
              />
            ) : (
              <TextField
                label={t('chat_form_email')}
                value={model.email}
                onChange={(text) => add({ type: 'ChangeEmailLoginEvent', email: text })}
                type="email"
                inputMode="email"
                autoComplete="username"
                enterKeyHint="next"
                name="email"
                {...email.field}
                error={model.errors.login ? refused : email.field.error}
              />
            )}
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
