import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { AppException } from '../../core/failures';
import { isWebAddress } from '../../core/routing/isWebAddress';
import { useTexts } from '../../l10n/useTexts';
import { IconButton } from '../controls/IconButton';
import { ErrorView } from '../feedback/ErrorView';
import { Icon } from '../icons/Icon';
import { Screen } from '../page/Screen';
import { leadsTo } from './leadsTo';
import { useFrameSteps } from './useFrameSteps';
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
}

class WebResourceException extends AppException {
  override readonly name = 'WebResourceException';
  constructor() {
    super({ message: { l10NKey: 'web_error_description', defaultValue: 'An error occurred while working or loading the web page.' } });
  }
}

/** An external page below the app's own bar. It can neither read nor control the app. */
export function WebPage({ url, successUrl = '', faultUrl = '', onEnd, canReach }: WebPageProps) {
  const { t } = useTexts();
  const isWeb = isWebAddress(url);
  const [isFailed, setFailed] = useState(!isWeb);
  const [isLoading, setLoading] = useState(true);
  const frame = useRef<HTMLIFrameElement>(null);
  const isEnded = useRef(false);
  /** A page that has sent its address is loaded. Otherwise the frame may show the browser's own error page. */
  const hasSpoken = useRef(false);
  useFrameSteps();

  const end = (isReached: boolean): void => {
    if (isEnded.current) return;
    isEnded.current = true;
    onEnd(isReached);
  };
  const hear = useEffectEvent(({ source, data }: MessageEvent) => {
    if (!source || source !== frame.current?.contentWindow || data?.type !== 'navigation' || typeof data.url !== 'string') return;
    hasSpoken.current = true;
    if (leadsTo(data.url, successUrl)) end(true);
    else if (leadsTo(data.url, faultUrl)) end(false);
  });
  useEffect(() => {
    const listen = (event: MessageEvent): void => hear(event);
    addEventListener('message', listen);
    return () => removeEventListener('message', listen);
  }, []);

  const loaded = async (): Promise<void> => {
    setLoading(false);
    const isLost = !hasSpoken.current && !(await canReach()) && !hasSpoken.current;
    hasSpoken.current = false;
    if (isLost) setFailed(true);
  };
  const retry = (): void => {
    setLoading(true);
    setFailed(false);
  };

  return (
    <Screen
      hasNoPadding
      name={isWeb ? new URL(url).host : undefined}
      bar={
        <p className={styles.address} dir="ltr">
          {isWeb && url.startsWith('https:') && <Icon name="lock" size={16} />}
          <span>
            <bdi>{isWeb && new URL(url).host}</bdi>
          </span>
        </p>
      }
      actions={<IconButton icon="close" label={t('label_close')} onPress={() => end(false)} />}
    >
      <div className={styles.progress} data-done={!isLoading || isFailed || undefined} />
      {isFailed ? (
        <ErrorView failure={new WebResourceException()} onRetry={isWeb ? retry : undefined} />
      ) : (
        <iframe
          ref={frame}
          className={styles.frame}
          src={url}
          title={new URL(url).host}
          sandbox="allow-scripts allow-forms allow-popups"
          referrerPolicy="strict-origin"
          onLoad={() => void loaded()}
        />
      )}
    </Screen>
  );
}
