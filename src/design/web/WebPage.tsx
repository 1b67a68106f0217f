import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { delay } from '../../core/async/delay';
import { AppException } from '../../core/failures';
import { isWebAddress } from '../../core/routing/isWebAddress';
import { urlOf } from '../../core/routing/urlOf';
import { useTexts } from '../../l10n/useTexts';
import { IconButton } from '../controls/IconButton';
import { ErrorView } from '../feedback/ErrorView';
import { Icon } from '../icons/Icon';
import { useBackButton } from '../layers/useBackButton';
import { Screen } from '../page/Screen';
import { leadsTo } from './leadsTo';
import { rateLimit } from './rateLimit';
import { useFrameHistory } from './useFrameHistory';
import styles from './WebPage.module.css';

export interface WebPageProps {
  /** Only http(s). Other addresses show an error. */
  readonly url: string;
  /** Reaching one of these addresses ends the page. Empty ones are ignored. */
  readonly successUrl?: string | undefined;
  readonly faultUrl?: string | undefined;
  /** Called once, with whether `successUrl` was reached. Nothing else that an external page reports can be trusted. */
  readonly onEnd: (isReached: boolean) => void;
  /** Whether the internet is reachable: a frame does not report that its page failed to load. */
  readonly canReach: () => Promise<boolean>;
  /** The back button first goes back within the external pages. Otherwise it closes them. */
  readonly canGoBack?: boolean | undefined;
}

export interface WebPageHandle {
  readonly close: () => void;
}

class WebResourceException extends AppException {
  override readonly name = 'WebResourceException';
  constructor() {
    super({ message: { l10NKey: 'web_error_description', defaultValue: 'An error occurred while working or loading the web page.' } });
  }
}

/** `slow`: still loading. `silent`: loaded, but without a report of its address; it may be the browser's own error page. */
type Phase = 'loading' | 'slow' | 'shown' | 'silent' | 'failed' | 'ended';

const slowLoad = 8000;
const longestLoad = 45_000;
/** Pages report their address within this time before or after the frame's `load`. */
const reportDelay = 1500;
/** Per second. More would freeze the app. */
const mostMessages = 500;

/**
 * Payment services keep sign-ins and card checks in their own storage. Pages of the app's origin must not have it: it would be
 * the app's.
 */
const rightsOf = (url: string): string =>
  `allow-scripts allow-forms allow-popups${urlOf(url)?.origin === location.origin ? '' : ' allow-same-origin'}`;

function isInside(source: MessageEventSource | null, frame: Window | null | undefined): boolean {
  for (let each = source as Window | null; each && frame; each = each.parent === each ? null : each.parent) if (each === frame) return true;
  return false;
}

/** An external page below the app's own bar. It can neither read nor control the app. */
export function WebPage({
  url,
  successUrl = '',
  faultUrl = '',
  onEnd,
  canReach,
  canGoBack = false,
  ref,
}: WebPageProps & { readonly ref?: Ref<WebPageHandle> }) {
  const { t } = useTexts();
  const isWeb = isWebAddress(url);
  const [phase, setPhase] = useState<Phase>(isWeb ? 'loading' : 'failed');
  const [attempt, setAttempt] = useState(0);
  /** Origin of the displayed page, if known. */
  const [shown, setShown] = useState(() => (isWeb ? urlOf(url) : undefined));
  const frame = useRef<HTMLIFrameElement>(null);
  const isEnded = useRef(false);
  const loads = useRef(0);
  const reportedAt = useRef(Number.NEGATIVE_INFINITY);
  const [mayReceive, setMayReceive] = useState(() => rateLimit(mostMessages, 1000));

  // Synchronous, because a flood of events would keep React from rendering.
  const fail = (): void => flushSync(() => setPhase('failed'));
  const frameHistory = useFrameHistory({ canGoBack, onFlood: fail });

  const end = async (isReached: boolean): Promise<void> => {
    if (isEnded.current) return;
    isEnded.current = true;
    flushSync(() => setPhase('ended'));
    await frameHistory.close();
    onEnd(isReached);
  };
  useImperativeHandle(ref, () => ({ close: () => void end(false) }));
  useBackButton(() => end(false));

  const receive = useEffectEvent(({ source, origin, data }: MessageEvent) => {
    // Messages of a removed frame still arrive after a flood.
    if (!isInside(source, frame.current?.contentWindow)) return;
    if (!mayReceive()) {
      fail();
      return;
    }
    if (source !== frame.current?.contentWindow || data?.type !== 'navigation' || !isWebAddress(String(data.url))) return;
    reportedAt.current = performance.now();
    frameHistory.check();
    // The browser vouches for `origin`, but hides it if the page has no storage of its own.
    setShown(urlOf(origin === 'null' ? data.url : origin));
    setPhase('shown');
    if (leadsTo(data.url, successUrl)) void end(true);
    else if (leadsTo(data.url, faultUrl)) void end(false);
  });
  useEffect(() => {
    const listen = (event: MessageEvent): void => receive(event);
    addEventListener('message', listen);
    return () => removeEventListener('message', listen);
  }, []);

  const isLoading = phase === 'loading' || phase === 'slow';
  useEffect(() => {
    if (!isLoading) return;
    const timers = [setTimeout(() => setPhase('slow'), slowLoad), setTimeout(() => setPhase('failed'), longestLoad)];
    return () => timers.forEach(clearTimeout);
  }, [isLoading]);

  const onLoad = async (): Promise<void> => {
    const loadedAt = performance.now();
    const load = ++loads.current;
    setPhase('shown');
    frameHistory.check();
    await delay(reportDelay);
    if (load !== loads.current || reportedAt.current > loadedAt - reportDelay || isEnded.current) return;
    const isFirst = load === 1;
    // Only the broker's own pages are known to report their address.
    const origin = urlOf(url)?.origin;
    const isReportDue = isFirst && (origin === location.origin || origin === urlOf(successUrl)?.origin);
    const isFailed = isReportDue || !(await canReach());
    if (load !== loads.current) return;
    if (!isFirst) setShown(undefined);
    setPhase(isFailed ? 'failed' : 'silent');
  };
  const retry = (): void => {
    loads.current = 0;
    setMayReceive(() => rateLimit(mostMessages, 1000));
    setShown(urlOf(url));
    setPhase('loading');
    setAttempt(attempt + 1);
  };

  return (
    <Screen
      hasNoPadding
      name={isWeb ? new URL(url).host : undefined}
      bar={
        <p className={styles.address} dir="ltr">
          {shown?.protocol === 'https:' && <Icon name="lock" size={16} />}
          <span>
            <bdi>{shown?.host}</bdi>
          </span>
        </p>
      }
      actions={
        <>
          {(phase === 'slow' || phase === 'silent') && <IconButton icon="refresh" label={t('registration_reload')} onPress={retry} />}
          <IconButton icon="close" label={t('label_close')} onPress={() => end(false)} />
        </>
      }
    >
      <div className={styles.progress} data-done={!(isLoading || phase === 'ended') || undefined} />
      {phase === 'failed' && <ErrorView failure={new WebResourceException()} onRetry={isWeb ? retry : undefined} />}
      {phase !== 'failed' && phase !== 'ended' && (
        <iframe
          key={attempt}
          ref={frame}
          className={styles.frame}
          src={url}
          title={new URL(url).host}
          sandbox={rightsOf(url)}
          referrerPolicy="strict-origin"
          onLoad={() => void onLoad()}
        />
      )}
    </Screen>
  );
}
