import { useEffect } from 'react';
import { HttpClient } from '../../backend/http/httpClient';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import type { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useHolder } from '../../core/state/useHolder';
import { EmptyView } from '../../design/feedback/EmptyView';
import { Form } from '../../design/form/Form';
import { SubmitButton } from '../../design/form/SubmitButton';
import { useDraft } from '../../design/form/useDraft';
import { useForm } from '../../design/form/useForm';
import { useTexts } from '../../l10n/useTexts';
import { Countries } from '../../platform/countries/countries';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import { useSupportChat } from '../../platform/supportChat/useSupportChat';
import { ContactField } from '../contact/ContactField';
import { ContactSwitch } from '../contact/ContactSwitch';
import { type ContactValues, loginOf, useContactChecks, useLikelyCountry } from '../contact/contactForm';
import { handedContact } from '../contact/handedContact';
import { UserService } from '../model/userService';
import { PasswordRequests } from './passwordRequests';
import styles from './RequestCodePage.module.css';
import { RequestCodeHolder } from './requestCodeHolder';
import type { PasswordChangeFlow } from './sentCode';

type Props = PageProps<typeof routes.resetPassword>;

/** Requests a code for a forgotten password. */
export function RequestCodePage({ params, extra }: Props) {
  const countries = useService(Countries);
  const known = handedContact(extra);
  return (
    <RequestCode
      flow="password-reset"
      start={{
        provider: params.confirmationCodeProvider,
        phone: known.phone ?? params.initialPhone ?? '',
        countryIso: known.countryIso ?? params.initialCountryIso ?? '',
        email: known.email ?? params.initialEmail ?? '',
      }}
      findCountry={async () => (await countries.guess())?.shortCode}
    />
  );
}

/** Requests a code for changing a known password. It is sent to the user's own contacts. */
export function ChangePasswordPage({ params }: Props) {
  const { user } = useService(UserService);
  const countries = useService(Countries);
  const { phone = '', phoneCode = '', email = '', countryId = 0 } = user.value ?? {};
  const ownCountry = (): string | undefined => (countries.byId(countryId) ?? countries.byPhoneCode(phoneCode))?.shortCode;
  const wanted = params.confirmationCodeProvider;
  if (!phone && !email) return <NoContact />;
  const start = {
    provider: { phone, email }[wanted] ? wanted : phone ? 'phone' : 'email',
    phone,
    email,
    countryIso: ownCountry() ?? '',
  } as const;
  return <RequestCode flow="password-change" start={start} findCountry={() => countries.load().then(ownCountry)} />;
}

/** The broker could send the code nowhere. */
function NoContact() {
  const { t } = useTexts();
  const openChat = useSupportChat('resetPassword');
  return (
    <SupportScreen title={t('change_password_page_title')} screenName="resetPassword">
      <EmptyView
        icon="chat"
        title={t('change_password_no_contact_title')}
        text={t('change_password_no_contact_text')}
        action={openChat && { label: t('profile_talk'), onPress: openChat }}
      />
    </SupportScreen>
  );
}

interface RequestProps {
  readonly flow: PasswordChangeFlow;
  readonly start: ContactValues;
  /** For a phone number whose country is unknown. */
  readonly findCountry: () => Promise<string | undefined>;
}

function RequestCode({ flow, start, findCountry }: RequestProps) {
  const countries = useService(Countries);
  const client = useService(HttpClient);
  const users = useService(UserService);
  const navigation = useService(NavigationKey);
  const log = useService(Loggers).get('flowResetPassword');
  const { t } = useTexts();
  const holder = useHolder(
    () => new RequestCodeHolder({ flow, user: users.user.value, requests: new PasswordRequests(client), navigation, log }),
  );
  const isOwn = flow === 'password-change';
  const checks = useContactChecks(countries, { missing: t('registration_email_required'), invalid: t('registration_email_invalid') });
  // Another link may bring another contact.
  const draft = useDraft<ContactValues>(`contact${location.search}`);
  const form = useForm({
    // The contacts of a signed-in user come with their record.
    start: (!isOwn && draft.read()) || start,
    checks: isOwn ? {} : checks,
    send: async (values) => {
      const { provider, countryIso } = values;
      // The broker knows the user's own contacts.
      const login = isOwn ? '' : await loginOf(values, countries);
      const phoneCountryId = countries.byIso(countryIso)?.id ?? 0;
      await holder.send({ type: 'RequestVerificationCodeEvent', provider, login, phoneCountryId });
    },
  });
  // Also what the previous page has filled in: a reload would lose it.
  useEffect(() => {
    if (!isOwn) draft.write(form.values);
  }, [isOwn, draft, form.values]);
  useLikelyCountry(form, findCountry);

  const title = t(isOwn ? 'change_password_page_title' : 'reset_password_page_title');
  const { provider } = form.values;
  return (
    <Form isPage form={form}>
      <SupportScreen
        title={title}
        screenName="resetPassword"
        footer={<SubmitButton isBusy={form.isBusy}>{t('change_password_page_button_send_code')}</SubmitButton>}
      >
        <ContactSwitch label={title} value={provider} onChange={(chosen) => form.change({ provider: chosen })} />
        {provider === 'email' && <p className={styles.notice}>{t('change_password_page_notice')}</p>}
        <div className={styles.field}>
          <ContactField form={form} isDisabled={isOwn} enterKeyHint="send" isSwitchable />
        </div>
      </SupportScreen>
    </Form>
  );
}
