import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { outage } from '../../backend/http/outage';
import { linear, retry } from '../../core/async/retry';
import { AppException } from '../../core/failures';
import { Button } from '../../design/controls/Button';
import { IconButton } from '../../design/controls/IconButton';
import { LateNote } from '../../design/controls/LateNote';
import { Loader } from '../../design/controls/Loader';
import { ErrorView } from '../../design/feedback/ErrorView';
import { useBackButton } from '../../design/layers/useBackButton';
import { Screen } from '../../design/page/Screen';
import { useFrameHistory } from '../../design/web/useFrameHistory';
import { useTexts } from '../../l10n/useTexts';
import type { IdentityCheckSession } from '../model/identityCheck';
import styles from './IdentityCheckPage.module.css';
import { launchService } from './launchService';

export interface IdentityCheckHandle {
  readonly close: () => void;
}

export interface IdentityCheckProps extends Pick<IdentityCheckSession, 'accessToken' | 'renewToken' | 'log'> {
  readonly address: string;
  /** `isDone`: the user has done their part. Only the broker knows the result. */
  readonly onEnd: (isDone: boolean) => void;
}

/**
 * `silent`: loaded, but without a message; it may be the browser's own error page. `late`: the user reads that the service cannot be
 * reached, but its page still appears with its first message.
 */
type Phase = 'loading' | 'silent' | 'late' | 'shown' | 'failed' | 'ended';

const isTransient = (error: unknown): boolean => error instanceof AppException && error.isTransient;

const longestLoad = 20_000;
const longestSilence = 10_000;

/** The page of the identity service below the app's own bar. */
export function IdentityCheckPage({
  ref,
  address,
  accessToken,
  renewToken,
  log,
  onEnd,
}: IdentityCheckProps & { readonly ref: Ref<IdentityCheckHandle> }) {
  const { t, locale } = useTexts();
  const [phase, setPhase] = useState<Phase>('loading');
  const [failure, setFailure] = useState<unknown>();
  const [attempt, setAttempt] = useState(0);
  const [isDone, setDone] = useState(false);
  const place = useRef<HTMLDivElement>(null);
  const isEnded = useRef(false);
  const fail = (cause: unknown, next: Phase = 'failed'): void => {
    if (isEnded.current) return;
    setFailure(cause);
    setPhase(next);
  };
  const frameHistory = useFrameHistory({ canGoBack: false, onFlood: () => fail(new AppException({ message: outage() })) });

  const end = async (done: boolean): Promise<void> => {
    if (isEnded.current) return;
    isEnded.current = true;
    flushSync(() => setPhase('ended'));
    await frameHistory.close();
    onEnd(done);
  };
  useImperativeHandle(ref, () => ({ close: () => void end(isDone) }));
  useBackButton(() => end(isDone));

  const launch = useEffectEvent((element: HTMLElement) => {
    const remove = launchService({
      place: element,
      address,
      accessToken,
      renewToken: async () => {
        try {
          // Without a network the service's page waits, with all that the user has entered.
          return await retry(renewToken, { delays: linear(1000, 5000), until: (error) => isEnded.current || !isTransient(error) });
        } catch (error) {
          fail(error);
          throw error;
        }
      },
      // To the service, `zh` is Simplified Chinese.
      language: locale.script === 'Hant' ? 'zh-tw' : locale.language,
      log,
      onReady: () => setPhase('shown'),
      // Not closed at once: the user reads what follows, and the broker learns the result meanwhile.
      onSubmitted: () => setDone(true),
      onChecked: () => void end(true),
    });
    element.querySelector('iframe')?.setAttribute('title', t('realaccount_identity_verification'));
    // Only now, because the frame is inserted empty, which counts as loaded.
    element.addEventListener('load', () => setPhase((known) => (known === 'loading' ? 'silent' : known)), { capture: true });
    return remove;
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt has a frame of its own
  useEffect(() => (place.current ? launch(place.current) : undefined), [attempt]);

  const isLoading = phase === 'loading' || phase === 'silent';
  const giveUp = useEffectEvent(() => fail(new AppException({ message: outage() }), 'late'));
  useEffect(() => {
    if (!isLoading) return;
    const timer = setTimeout(() => giveUp(), phase === 'silent' ? longestSilence : longestLoad);
    return () => clearTimeout(timer);
  }, [isLoading, phase]);

  const reload = (): void => {
    setPhase('loading');
    setAttempt(attempt + 1);
  };

  return (
    <Screen
      hasNoPadding
      title={t('realaccount_identity_verification')}
      actions={<IconButton icon="close" label={t('label_close')} onPress={() => end(isDone)} />}
      footer={isDone && <Button onPress={() => end(true)}>{t('button_title_continue')}</Button>}
    >
      {isLoading && (
        <div className={styles.wait}>
          <LateNote />
          <Loader />
        </div>
      )}
      {(phase === 'late' || phase === 'failed') && <ErrorView failure={failure} onRetry={reload} />}
      {phase !== 'failed' && phase !== 'ended' && (
        <div key={attempt} ref={place} className={styles.service} data-waits={phase !== 'shown' || undefined} />
      )}
    </Screen>
  );
}
