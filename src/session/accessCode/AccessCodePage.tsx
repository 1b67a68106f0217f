import { useRef, useState } from 'react';
import { Connectivity } from '../../backend/http/connectivity';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import type { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useHolder, useHolderState } from '../../core/state/useHolder';
import { classes } from '../../design/classes';
import { Button } from '../../design/controls/Button';
import { StateView } from '../../design/feedback/StateView';
import { useForm } from '../../design/form/useForm';
import { Illustration } from '../../design/icons/Illustration';
import { formatDurationClock } from '../../l10n/formatDurationClock';
import { useTexts } from '../../l10n/useTexts';
import { Analytics } from '../../platform/analytics/analytics';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import { AuthService } from '../model/authService';
import styles from './AccessCodePage.module.css';
import {
  type AccessCodeAuthModel,
  type AccessCodeBehavior,
  type AccessCodeEvent,
  AccessCodeHolder,
  type AccessCodeParams,
} from './accessCodeHolder';
import { CodeIndicator } from './CodeIndicator';
import { codeLength } from './codeLength';
import { CodeRhythm } from './codeRhythm';
import { DigitKeyboard, type Key } from './DigitKeyboard';
import { typeKey } from './typeKey';
import { vibration } from './vibration';

/** Unlocks the app by access code or biometrics. */
export function AccessCodePage() {
  // A locked app allows no changes, whatever the address says.
  return <Unlock behavior="standard" />;
}

/** Asks for the current code before it can be changed. */
export function AccessCodeConfirmationPage({ params }: PageProps<typeof routes.accessCodeConfirmation>) {
  return <Unlock {...params} />;
}

function Unlock(params: AccessCodeParams) {
  const session = useService(AuthService);
  const navigation = useService(NavigationKey);
  const analytics = useService(Analytics);
  const { isOnline$ } = useService(Connectivity);
  const log = useService(Loggers).get('flowAuth');
  const { t } = useTexts();
  const holder = useHolder(() => new AccessCodeHolder({ params, session, navigation, analytics, vibration, isOnline$, log }));
  const state = useHolderState(holder);
  const { add } = holder;

  const isStandard = params.behavior === 'standard';
  const isBiometric = state.data?.currentFragment === 'biometric';
  const title = isBiometric
    ? t('access_code_auth_biometric_title')
    : t(params.behavior === 'change-pin-code' ? 'access_code_change_page_title' : 'access_code_auth_pin_title');

  return (
    <SupportScreen title={title} isBusy={state.isLoading} screenName="accessCode" onBack={isStandard ? undefined : () => navigation.pop()}>
      <StateView state={state}>
        {(model) =>
          isBiometric ? <TouchPanel model={model} add={add} /> : <CodePanel model={model} behavior={params.behavior} holder={holder} />
        }
      </StateView>
    </SupportScreen>
  );
}

interface PanelProps {
  readonly model: AccessCodeAuthModel;
  readonly add: (event: AccessCodeEvent) => unknown;
}

const prompts = {
  standard: 'access_code_enter_code',
  'set-biometrics': 'access_code_enter_code',
  'change-pin-code': 'access_code_enter_code_to_proceed',
} as const;

interface CodePanelProps {
  readonly model: AccessCodeAuthModel;
  readonly behavior: AccessCodeBehavior;
  readonly holder: AccessCodeHolder;
}

function CodePanel({ model, behavior, holder }: CodePanelProps) {
  const { add } = holder;
  const { t } = useTexts();
  /** Typed while a code is checked, by users who have noticed their mistake and begin again. */
  const ahead = useRef('');
  const [rhythm] = useState(() => new CodeRhythm());
  const form = useForm({
    start: { code: '' },
    isReusable: true,
    send: async ({ code }) => {
      ahead.current = '';
      try {
        await holder.send({ type: 'CodeEntered', code });
        ahead.current = '';
      } catch (error) {
        if (holder.state.data?.pauseLeft) ahead.current = '';
        // The digits are hidden, so a single one cannot be corrected.
        form.change({ code: ahead.current });
        throw error;
      }
    },
  });
  const { value: code, error } = form.field('code');
  const prompt = t(prompts[behavior]);
  const isPaused = model.pauseLeft > 0;
  const isShaking = model.isWrongCode && code === '';
  const isWrong = isShaking || isPaused || error !== undefined;

  const submit = async (): Promise<void> => {
    await form.submit();
    if (ahead.current.length === codeLength) await submit();
  };
  const press = (key: Key, time: number): void => {
    if (rhythm.isLeftOver(time)) return;
    const present = form.isBusy ? ahead.current : code;
    const typed = typeKey(present, key, codeLength);
    if (isPaused || model.isWaitingForNetwork || typed === present) return;
    vibration.key();
    rhythm.isComplete = typed.length === codeLength;
    if (form.isBusy) {
      ahead.current = typed;
      return;
    }
    form.change({ code: typed });
    if (typed.length === codeLength) void submit();
  };
  const exit = (): void => {
    if (!form.isBusy || model.isWaitingForNetwork) void add({ type: 'ExitButtonPushed' });
  };

  return (
    <div className={classes(styles.page, styles.code)}>
      <div className={styles.top}>
        {behavior !== 'standard' && <p className={styles.prompt}>{prompt}</p>}
        <CodeIndicator
          label={prompt}
          filled={isShaking ? codeLength : code.length}
          isWrong={isShaking}
          isShaking={isShaking}
          isBusy={form.isBusy}
        />
        {model.isWaitingForNetwork ? (
          <Accepted />
        ) : (
          <p className={classes(styles.wrong, isWrong && styles.shown)} role="alert">
            {isWrong && t(isPaused ? 'access_code_too_many_wrong' : 'wrong_access_code_message')}
          </p>
        )}
        {isPaused && (
          <p className={styles.pause} role="timer">
            {formatDurationClock(model.pauseLeft, { showHours: false })}
          </p>
        )}
      </div>
      {behavior === 'standard' && <LoginLink add={add} />}
      <div className={styles.bottom}>
        <DigitKeyboard label={prompt} onKey={press} onExit={exit} />
      </div>
    </div>
  );
}

function TouchPanel({ model, add }: PanelProps) {
  const { t } = useTexts();
  return (
    <div className={styles.page}>
      <div className={styles.top}>
        <Illustration icon="biometry" />
        {model.isWaitingForNetwork && <Accepted />}
        <div className={classes(styles.links, !model.showTryAgain && styles.hidden)}>
          <Button variant="text" onPress={() => add({ type: 'TryAgainButtonPushed' })}>
            {t('access_code_auth_try_again_button')}
          </Button>
          <LoginLink add={add} />
        </div>
      </div>
      <div className={styles.bottom}>
        <Button variant="outlined" onPress={() => add({ type: 'UseCodeButtonPushed' })}>
          {t('access_code_auth_use_pin_button')}
        </Button>
      </div>
    </div>
  );
}

/** The network is missing, not the right code. */
function Accepted() {
  const { t } = useTexts();
  return (
    <p className={styles.accepted} role="status">
      {t('access_code_accepted_offline')}
    </p>
  );
}

function LoginLink({ add }: Pick<PanelProps, 'add'>) {
  const { t } = useTexts();
  return (
    <Button variant="text" onPress={() => add({ type: 'LoginLinkPushed' })}>
      {t('access_code_auth_unlock_by_login_link')}
    </Button>
  );
}
