import { type FormEvent, useEffect } from 'react';
import { Loggers } from '../../core/loggers';
import { NavigationKey } from '../../core/navigation';
import type { PageProps } from '../../core/route';
import type { routes } from '../../core/routes';
import { useService } from '../../core/services';
import { useHolder, useHolderState } from '../../core/useHolder';
import { Button } from '../../design/controls/Button';
import { StateView } from '../../design/feedback/StateView';
import { Screen } from '../../design/page/Screen';
import { useTexts } from '../../l10n/useTexts';
import { Countries } from '../../platform/countries/countries';
import { ContactField } from '../contact/ContactField';
import { ContactSwitch } from '../contact/ContactSwitch';
import { useContact } from '../contact/useContact';
import { UserService } from '../model/userService';
import { PasswordRequests } from './passwordRequests';
import styles from './RequestCodePage.module.css';
import { type ChangePasswordData, type RequestCodeEvent, RequestCodeHolder, type RequestCodeStart } from './requestCodeHolder';

type Props = PageProps<typeof routes.resetPassword>;

/** For a forgotten password: where shall the code go? */
export function RequestCodePage({ params }: Props) {
  const countries = useService(Countries);
  return (
    <RequestCode
      start={{
        flow: 'password-reset',
        provider: params.confirmationCodeProvider,
        phone: params.initialPhone ?? '',
        countryIso: params.initialCountryIso ?? '',
        email: params.initialEmail ?? '',
      }}
      findCountry={async () => (await countries.guess({ excludeBlocked: true }))?.shortCode}
    />
  );
}

/** For a known password: the code goes to the client's own contacts. */
export function ChangePasswordPage({ params }: Props) {
  const { user } = useService(UserService);
  const countries = useService(Countries);
  const { phone = '', phoneCode = '', email = '', countryId = 0 } = user.value ?? {};
  const ownCountry = (): string | undefined => (countries.byId(countryId) ?? countries.byPhoneCode(phoneCode))?.shortCode;
  const start = {
    flow: 'password-change',
    provider: params.confirmationCodeProvider,
    phone,
    email,
    countryIso: ownCountry() ?? '',
  } as const;
  return <RequestCode start={start} findCountry={() => countries.load().then(ownCountry)} />;
}

interface RequestProps {
  readonly start: RequestCodeStart;
  /** For a phone whose country is not known yet. */
  readonly findCountry: () => Promise<string | undefined>;
}

function RequestCode({ start, findCountry }: RequestProps) {
  const countries = useService(Countries);
  const requests = useService(PasswordRequests);
  const users = useService(UserService);
  const navigation = useService(NavigationKey);
  const loggers = useService(Loggers);
  const holder = useHolder(
    () => new RequestCodeHolder(start, users.user.value, findCountry, requests, navigation, loggers.get('flowResetPassword')),
  );
  const state = useHolderState(holder);
  const { add } = holder;
  useEffect(() => void add({ type: 'InitChangePasswordEvent' }), [add]);

  return (
    <StateView state={state}>
      {(data) => <RequestCodeForm data={data} countries={countries} add={add} onBack={() => navigation.pop()} />}
    </StateView>
  );
}

interface FormProps {
  readonly data: ChangePasswordData;
  readonly countries: Countries;
  readonly add: (event: RequestCodeEvent) => unknown;
  readonly onBack: () => void;
}

function RequestCodeForm({ data, countries, add, onBack }: FormProps) {
  const { t } = useTexts();
  const isOwn = data.flow === 'password-change';
  const title = t(isOwn ? 'change_password_page_title' : 'reset_password_page_title');

  const contact = useContact(data, countries, { missing: t('registration_email_required'), invalid: t('registration_email_invalid') });

  const submit = (event: FormEvent): void => {
    event.preventDefault();
    if (!isOwn && !contact.check()) return;
    add({ type: 'RequestVerificationCodeEvent', login: contact.value, phoneCountryId: contact.country?.id ?? 0 });
  };

  return (
    <form className={styles.form} onSubmit={submit} noValidate>
      <Screen
        title={title}
        onBack={onBack}
        footer={
          <Button type="submit" isBusy={data.isBusy}>
            {t('change_password_page_button_send_code')}
          </Button>
        }
      >
        <ContactSwitch
          label={title}
          value={data.provider}
          onChange={(provider) => add({ type: 'SelectConfirmationMethodEvent', provider })}
        />
        {data.provider === 'email' && <p className={styles.notice}>{t('change_password_page_notice')}</p>}
        <div className={styles.field}>
          <ContactField
            checked={contact}
            countries={countries}
            onPhone={(phone, countryIso) => add({ type: 'ChangePhoneEvent', phone, countryIso })}
            onEmail={(email) => add({ type: 'ChangeEmailEvent', email })}
            isDisabled={isOwn}
            enterKeyHint="send"
          />
        </div>
      </Screen>
    </form>
  );
}
