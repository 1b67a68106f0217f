import { useState } from 'react';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import type { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useHolder, useHolderState } from '../../core/state/useHolder';
import { classes } from '../../design/classes';
import { Button } from '../../design/controls/Button';
import { ErrorView } from '../../design/feedback/ErrorView';
import { StateView } from '../../design/feedback/StateView';
import { useForm } from '../../design/form/useForm';
import { Illustration } from '../../design/icons/Illustration';
import { useBackButton } from '../../design/layers/useBackButton';
import { Screen } from '../../design/page/Screen';
import { SpokenText } from '../../design/text/SpokenText';
import { useTexts } from '../../l10n/useTexts';
import { Analytics } from '../../platform/analytics/analytics';
import { SupportChatButton } from '../../platform/supportChat/SupportChatButton';
import { AuthService } from '../model/authService';
import styles from './AccessCodeSetupPage.module.css';
import { type AccessCodeSetupEvent, AccessCodeSetupHolder, type AccessCodeSetupModel } from './accessCodeSetupHolder';
import { CodeIndicator } from './CodeIndicator';
import { codeLength } from './codeLength';
import { CodeRhythm } from './codeRhythm';
import { DigitKeyboard, type Key } from './DigitKeyboard';
import { typeKey } from './typeKey';
import { vibration } from './vibration';

const titles = { standard: 'access_code_title', 'change-pin-code': 'access_code_change_page_title' } as const;

/** Sets a new access code, and optionally biometrics. */
export function AccessCodeSetupPage({ params }: PageProps<typeof routes.accessCodeSetup>) {
  const session = useService(AuthService);
  const navigation = useService(NavigationKey);
  const analytics = useService(Analytics);
  const log = useService(Loggers).get('flowAuth');
  const { t } = useTexts();
  const holder = useHolder(() => new AccessCodeSetupHolder({ params, session, navigation, analytics, vibration, log }));
  const state = useHolderState(holder);
  const { add } = holder;

  const { behavior } = params;
  // Outside the app the sign-in would be lost: without a code it cannot be stored.
  useBackButton(behavior === 'standard' ? () => undefined : undefined);
  const title = behavior === 'set-biometrics' ? t('settings_screen_switch_biometrics') : t(titles[behavior]);
  const canOnlyOpen = state.error !== undefined && state.data?.isSet;

  return (
    <Screen
      title={title}
      {...(behavior === 'standard' ? {} : { onBack: () => navigation.pop(), actions: <SupportChatButton screenName="accessCodeSetup" /> })}
    >
      {canOnlyOpen ? (
        <ErrorView failure={state.error} onRetry={() => add({ type: 'LocalAuthPassed' })} />
      ) : (
        <StateView state={state}>
          {(model) =>
            model.currentFragment === 'code' ? (
              <CodePanel oldCode={model.oldCode} holder={holder} />
            ) : (
              <TouchPanel model={model} add={add} />
            )
          }
        </StateView>
      )}
    </Screen>
  );
}

interface PanelProps {
  readonly model: AccessCodeSetupModel;
  readonly add: (event: AccessCodeSetupEvent) => unknown;
}

const isIncomplete = (typed: string): boolean => typed.length < codeLength;
const isDifferent = (repeatCode: string, code: string): boolean => !isIncomplete(repeatCode) && repeatCode !== code;

function CodePanel({ oldCode, holder: { add, send } }: Pick<AccessCodeSetupModel, 'oldCode'> & { readonly holder: AccessCodeSetupHolder }) {
  const { t } = useTexts();
  const form = useForm({
    start: { code: '', repeatCode: '' },
    checks: {
      code: (typed) => (typed === oldCode ? t('access_code_old_code_warning') : undefined),
      repeatCode: (typed, { code }) => (isDifferent(typed, code) ? t('wrong_access_code_message') : undefined),
    },
    unfinished: { code: isIncomplete, repeatCode: isIncomplete },
    isReusable: true,
    send: ({ code }) => send({ type: 'CorrectCodeEntered', code }),
  });
  const { value: code, error: oldCodeError } = form.field('code');
  const { value: repeated, error: mismatch } = form.field('repeatCode');
  // The user may have started to repeat the code before the comparison has finished.
  const repeatCode = oldCodeError ? '' : repeated;
  const isRepeating = !isIncomplete(code) && !oldCodeError;
  const title = t('access_code_setup_new_code');
  const repeatTitle = t('access_code_setup_repeated_code');
  const [rhythm] = useState(() => new CodeRhythm());

  /** Both fields are filled as if they were one. */
  const press = (key: Key, time: number): void => {
    if (rhythm.isLeftOver(time) && key !== 'delete') return;
    // After a mismatch the next digit starts both again: the mistake may be in either.
    const typed = mismatch && key !== 'delete' ? '' : code + repeatCode;
    const next = typeKey(typed, key, oldCodeError ? codeLength : 2 * codeLength);
    if (form.isBusy || next === typed) return;
    const values = { code: next.slice(0, codeLength), repeatCode: next.slice(codeLength) };
    form.change(values);
    rhythm.isComplete = isDifferent(values.repeatCode, values.code);
    if (rhythm.isComplete) vibration.wrongCode();
    else vibration.key();
    if (key === 'delete') return;
    if (next.length === codeLength) void add({ type: 'CodeEntered', code: next });
    if (next.length === 2 * codeLength) void form.submit();
  };

  return (
    <div className={classes(styles.page, styles.code)}>
      <p className={styles.description}>{t('access_code_setup_description')}</p>
      <div className={styles.codes}>
        <div className={styles.row}>
          <p>{title}</p>
          <CodeIndicator label={title} filled={code.length} isWrong={oldCodeError !== undefined} />
        </div>
        <div className={classes(styles.row, !isRepeating && styles.waiting)}>
          <p>{repeatTitle}</p>
          <CodeIndicator label={repeatTitle} filled={repeatCode.length} isWrong={mismatch !== undefined} isBusy={form.isBusy} />
        </div>
        <p className={styles.warning} role="alert">
          {oldCodeError ?? mismatch}
        </p>
      </div>
      <div className={styles.keys}>
        <SpokenText role="status">{isRepeating && repeatTitle}</SpokenText>
        <DigitKeyboard label={isRepeating ? repeatTitle : title} onKey={press} isFull={oldCodeError !== undefined} />
      </div>
    </div>
  );
}

function TouchPanel({ model, add }: PanelProps) {
  const { t } = useTexts();
  const note = model.isBiometricMissing
    ? 'set_biometric_on_not_available_dialog_title'
    : model.isBiometricWeak
      ? 'access_code_biometric_auth_weak'
      : undefined;
  return (
    <div className={styles.page}>
      <div className={styles.panel}>
        <Illustration icon="biometry" />
        <p className={styles.description} role={note && 'alert'}>
          {t(note ?? 'access_code_biometric_auth_description')}
        </p>
      </div>
      <div className={styles.actions}>
        <Button isBusy={model.isBusy} onPress={() => add({ type: 'ConfirmButtonPushed' })}>
          {t('access_code_biometric_auth_confirm_button')}
        </Button>
        {model.behavior === 'standard' && (
          <Button variant="text" size="large" isDisabled={model.isBusy} onPress={() => add({ type: 'SkipButtonPushed' })}>
            {t('access_code_biometric_auth_skip_button')}
          </Button>
        )}
      </div>
    </div>
  );
}
