import { type FormEvent, useState } from 'react';
import { Loggers } from '../../core/loggers';
import { NavigationKey } from '../../core/navigation';
import type { PageProps } from '../../core/route';
import type { routes } from '../../core/routes';
import { useService } from '../../core/services';
import { useHolder, useHolderState } from '../../core/useHolder';
import { Button } from '../../design/controls/Button';
import { StateView } from '../../design/feedback/StateView';
import { toasts } from '../../design/feedback/toasts';
import { TextField } from '../../design/fields/TextField';
import { useValidation } from '../../design/fields/useValidation';
import { Screen } from '../../design/page/Screen';
import type { Translate } from '../../l10n/texts';
import { useTexts } from '../../l10n/useTexts';
import { AuthService } from '../model/authService';
import { UserService } from '../model/userService';
import styles from './NewPasswordPage.module.css';
import { type NewPasswordData, type NewPasswordEvent, NewPasswordHolder } from './newPasswordHolder';
import { PasswordRules } from './PasswordRules';
import { PasswordRequests } from './passwordRequests';
import { isGoodPassword } from './passwordRules';
import { ResendRow } from './ResendRow';

export function NewPasswordPage({ params }: PageProps<typeof routes.newPassword>) {
  const requests = useService(PasswordRequests);
  const users = useService(UserService);
  const session = useService(AuthService);
  const navigation = useService(NavigationKey);
  const loggers = useService(Loggers);
  const { t } = useTexts();
  const holder = useHolder(() => {
    const start = {
      flow: params.passwordChangeFlow,
      provider: params.confirmationCodeProvider,
      value: params.confirmationMethodValue ?? '',
      phoneCountryId: params.phoneCountryId ?? 0,
    };
    const tell = (): void => toasts.show({ text: t('change_password_success'), tone: 'success' });
    return new NewPasswordHolder(start, users.user.value, requests, session, navigation, tell, loggers.get('flowResetPassword'));
  });
  const state = useHolderState(holder);
  return <StateView state={state}>{(data) => <NewPasswordForm data={data} add={holder.add} onBack={() => navigation.pop()} />}</StateView>;
}

function noticeOf([first = '', second]: readonly string[], t: Translate): string {
  if (second === undefined) return t('verification_code_was_sent_to', { target: first });
  return t('verification_code_was_sent_email_phone', { email: first, phone: second });
}

interface FormProps {
  readonly data: NewPasswordData;
  readonly add: (event: NewPasswordEvent) => unknown;
  readonly onBack: () => void;
}

const longest = 32;

function NewPasswordForm({ data, add, onBack }: FormProps) {
  const { t } = useTexts();
  const [verificationCode, setVerificationCode] = useState('');
  const [oldPassword, setOldPassword] = useState('');
  const [newPassword, setNewPassword] = useState('');
  const [passwordConfirm, setPasswordConfirm] = useState('');
  const isChange = data.flow === 'password-change';

  const wrongCode = t('change_password_verification_code_error');
  const wrongPassword = t('change_password_incorrect_password_error');
  const code = useValidation(verificationCode, (value) => (value.trim() ? undefined : wrongCode));
  const old = useValidation(oldPassword, (value) => (value ? undefined : wrongPassword));
  const next = useValidation(newPassword, (value) => (isGoodPassword(value) ? undefined : ' '));
  const repeated = useValidation(passwordConfirm, (value) =>
    value && value === newPassword ? undefined : t('change_password_do_not_match_error'),
  );

  const submit = (event: FormEvent): void => {
    event.preventDefault();
    const fields = isChange ? [code, old, next, repeated] : [code, next, repeated];
    if (!fields.map((field) => field.check()).every(Boolean)) return;
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
    add({ type: 'SubmitEvent', verificationCode, oldPassword, newPassword, passwordConfirm });
  };

  return (
    <form className={styles.form} onSubmit={submit} noValidate>
      <Screen
        title={t(isChange ? 'change_password_page_title' : 'reset_password_page_title')}
        onBack={onBack}
        footer={
          <Button type="submit" isBusy={data.isBusy}>
            {t(isChange ? 'change_password_submit' : 'reset_password_submit')}
          </Button>
        }
      >
        <p className={styles.notice}>{noticeOf(data.targets, t)}</p>
        <div className={styles.fields}>
          <TextField
            label={t('change_password_verification_code_label')}
            value={verificationCode}
            onChange={(text) => {
              setVerificationCode(text);
              add({ type: 'OnVerificationCodeFieldChangeEvent' });
            }}
            inputMode="numeric"
            autoComplete="one-time-code"
            enterKeyHint="next"
            name="verificationCode"
            {...code.field}
            error={data.verificationCodeError ? wrongCode : code.field.error}
          />
          {isChange && (
            <TextField
              label={t('change_password_current_password_label')}
              value={oldPassword}
              onChange={(text) => {
                setOldPassword(text);
                add({ type: 'OnOldPasswordFieldChangeEvent' });
              }}
              type="password"
              autoComplete="current-password"
              enterKeyHint="next"
              maxLength={longest}
              name="oldPassword"
              {...old.field}
              error={data.oldPasswordError ? wrongPassword : old.field.error}
            />
          )}
          <TextField
            label={t('change_password_new_password_label')}
            value={newPassword}
            onChange={setNewPassword}
            type="password"
            autoComplete="new-password"
            enterKeyHint="next"
            maxLength={longest}
            name="newPassword"
            {...next.field}
          />
          <PasswordRules password={newPassword} isChecked={next.field.error !== undefined} />
          <TextField
            label={t('change_password_confirm_password_label')}
            value={passwordConfirm}
            onChange={setPasswordConfirm}
            type="password"
            autoComplete="new-password"
            enterKeyHint="done"
            maxLength={longest}
            name="passwordConfirm"
            {...repeated.field}
          />
          <ResendRow remaining={data.remaining} isResent={data.isResent} onResend={() => add({ type: 'ResendCodeEvent' })} />
        </div>
      </Screen>
    </form>
  );
}
