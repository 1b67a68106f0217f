import { HttpClient } from '../../backend/http/httpClient';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import type { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useHolder, useHolderState } from '../../core/state/useHolder';
import { StateView } from '../../design/feedback/StateView';
import { toasts } from '../../design/feedback/toasts';
import { TextField } from '../../design/fields/TextField';
import { drafts } from '../../design/form/drafts';
import { Form } from '../../design/form/Form';
import { SubmitButton } from '../../design/form/SubmitButton';
import { useForm } from '../../design/form/useForm';
import { useTexts } from '../../l10n/useTexts';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import { handedContact } from '../contact/handedContact';
import { AuthService } from '../model/authService';
import { UserService } from '../model/userService';
import { CodeNotice } from '../pieces/CodeNotice';
import { NewPasswordField } from '../pieces/NewPasswordField';
import { passwordFault } from '../pieces/passwordRules';
import { ResendRow } from '../pieces/ResendRow';
import { useConfirmationCode } from '../pieces/useConfirmationCode';
import { linkedContact } from './linkedContact';
import styles from './NewPasswordPage.module.css';
import { NewPasswordHolder } from './newPasswordHolder';
import { IncorrectPasswordException, WrongVerificationCodeException } from './passwordFailures';
import { PasswordRequests } from './passwordRequests';
import { sentCode } from './sentCode';

const longest = 32;

export function NewPasswordPage({ params, extra }: PageProps<typeof routes.newPassword>) {
  const client = useService(HttpClient);
  const users = useService(UserService);
  const session = useService(AuthService);
  const navigation = useService(NavigationKey);
  const log = useService(Loggers).get('flowResetPassword');
  const { t } = useTexts();
  const holder = useHolder(() => {
    const sent = sentCode.read(params.passwordChangeFlow);
    const provider = params.confirmationCodeProvider;
    return new NewPasswordHolder({
      params: {
        flow: params.passwordChangeFlow,
        provider,
        value: handedContact(extra)[provider] ?? linkedContact(provider, params.confirmationMethodValue) ?? sent?.contact ?? '',
        phoneCountryId: params.phoneCountryId ?? 0,
        sentAt: sent?.sentAt,
      },
      user: users.user.value,
      requests: new PasswordRequests(client),
      session,
      navigation,
      onDone: () => {
        drafts.clearAll();
        toasts.show({ text: t('change_password_success'), tone: 'success' });
      },
      log,
    });
  });
  const state = useHolderState(holder);
  const isChange = params.passwordChangeFlow === 'password-change';
  const wrongCode = t('change_password_verification_code_error');
  const wrongPassword = t('change_password_incorrect_password_error');
  const { read, isRefused, refuse, forget, errorOf } = useConfirmationCode(holder);
  const form = useForm({
    start: { verificationCode: '', oldPassword: '', newPassword: '', passwordConfirm: '' },
    checks: {
      verificationCode: (typed) => (read(typed) && !isRefused(typed) ? undefined : wrongCode),
      oldPassword: (typed) => (typed || !isChange ? undefined : wrongPassword),
      newPassword: (typed) => passwordFault(typed, t),
      passwordConfirm: (typed, { newPassword }) => (typed && typed === newPassword ? undefined : t('change_password_do_not_match_error')),
    },
    send: (values) => holder.send({ type: 'SubmitEvent', ...values, verificationCode: read(values.verificationCode) }),
    refusals: (error, { verificationCode }) => {
      if (error instanceof WrongVerificationCodeException) {
        refuse(verificationCode);
        return { verificationCode: error.l10n };
      }
      return error instanceof IncorrectPasswordException ? { oldPassword: error.l10n } : undefined;
    },
  });

  return (
    <StateView state={state}>
      {(resending) => (
        <Form isPage form={form}>
          <SupportScreen
            title={t(isChange ? 'change_password_page_title' : 'reset_password_page_title')}
            screenName="newPassword"
            footer={<SubmitButton isBusy={form.isBusy}>{t(isChange ? 'change_password_submit' : 'reset_password_submit')}</SubmitButton>}
          >
            <CodeNotice targets={holder.targets} />
            <div className={styles.fields}>
              <TextField
                label={t('change_password_verification_code_label')}
                inputMode="numeric"
                autoComplete="one-time-code"
                enterKeyHint="next"
                {...form.field('verificationCode')}
                error={errorOf(form.field('verificationCode'))}
              />
              {isChange && (
                <TextField
                  label={t('change_password_current_password_label')}
                  type="password"
                  autoComplete="current-password"
                  enterKeyHint="next"
                  maxLength={longest}
                  {...form.field('oldPassword')}
                />
              )}
              <NewPasswordField
                label={t('change_password_new_password_label')}
                userName={holder.targets[0] ?? ''}
                maxLength={longest}
                enterKeyHint="next"
                {...form.field('newPassword')}
              />
              <TextField
                label={t('change_password_confirm_password_label')}
                type="password"
                autoComplete="new-password"
                enterKeyHint="done"
                maxLength={longest}
                {...form.field('passwordConfirm')}
              />
              <ResendRow
                {...resending}
                onResend={() => {
                  if (holder.isCodeUsedUp) form.forgive();
                  forget();
                  void holder.add({ type: 'ResendCodeEvent' });
                }}
              />
            </div>
          </SupportScreen>
        </Form>
      )}
    </StateView>
  );
}
