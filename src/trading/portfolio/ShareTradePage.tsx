import { useRef, useState } from 'react';
import { isIPhone } from '../../core/isIPhone';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import type { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { IconButton } from '../../design/controls/IconButton';
import { Skeleton } from '../../design/controls/Skeleton';
import { ErrorView } from '../../design/feedback/ErrorView';
import { toasts } from '../../design/feedback/toasts';
import { PageTitle } from '../../design/page/PageTitle';
import { ToastPlace } from '../../design/toastPlace/ToastPlace';
import { useTexts } from '../../l10n/useTexts';
import { saveFile } from '../../platform/saveFile';
import { share } from '../../platform/share';
import { UserService } from '../../session/model/userService';
import { ConnectionBanner } from '../pieces/ConnectionBanner';
import { makePicture } from './makePicture';
import styles from './ShareTradePage.module.css';
import { TradePicture } from './TradePicture';
import { useClosedTrade } from './useClosedTrade';

type Way = 'save' | 'share';

/** Creates a picture of a closed trade with the user's caption. */
export function ShareTradePage({ params: { orderId } }: PageProps<typeof routes.shareTrade>) {
  const { t } = useTexts();
  const navigation = useService(NavigationKey);
  const log = useService(Loggers).get('flowShareTrade');
  const user = useValue(useService(UserService).user);
  const { shown, failure, retry } = useClosedTrade(orderId);
  const [typed, setTyped] = useState<string>();
  const [way, setWay] = useState<Way>();
  const [fileName] = useState(() => `trade${new Date().toISOString().replaceAll(':', '_')}.png`);
  const picture = useRef<HTMLDivElement>(null);
  // The default caption is for profits only.
  const caption = typed ?? (shown?.trade.profit.gt(0) ? t('share_trade_placeholder') : '');

  const send = async (next: Way): Promise<void> => {
    if (!picture.current || way) return;
    setWay(next);
    try {
      const content = await makePicture(picture.current);
      const files = [new File([content], fileName, { type: content.type })];
      // On iPhones a download ends among the files: only the share sheet saves to the gallery.
      const shared = next === 'share' ? { files, title: caption, text: caption } : isIPhone() && { files };
      if (shared && (await share(shared))) return;
      saveFile(fileName, content);
      // Safari itself asks what to do with the file.
      if (!isIPhone()) toasts.show({ text: t('image_saved_to_gallery'), tone: 'success' });
    } catch (error) {
      log.exception('There is no picture of the trade', error, 'ShareTradePage');
      toasts.show({ text: t('image_is_not_saved_to_gallery'), tone: 'error' });
    } finally {
      setWay(undefined);
    }
  };

  /** Scaled to the page, but drawn in its final size. */
  const fit = (frame: HTMLDivElement | null) => {
    if (!frame) return;
    const observer = new ResizeObserver(() => frame.style.setProperty('--fit', String(frame.clientWidth / 360)));
    observer.observe(frame);
    return () => observer.disconnect();
  };

  return (
    <main className={styles.page} data-theme="dark">
      <header className={styles.bar} data-bar>
        <IconButton icon="close" label={t('label_close')} onPress={() => navigation.pop()} />
      </header>
      {failure !== undefined && !shown ? (
        <ErrorView failure={failure} onRetry={retry} />
      ) : (
        <>
          {!shown && <ConnectionBanner />}
          <PageTitle className={styles.title}>{t('share_trade_save_share_caption')}</PageTitle>
          <div ref={fit} className={styles.frame}>
            {shown ? (
              <TradePicture ref={picture} {...shown} name={user?.fullName ?? ''} caption={caption} onCaption={setTyped} />
            ) : (
              <Skeleton height="100%" radius={0} />
            )}
          </div>
          <div className={styles.space} />
          <ToastPlace />
          <footer className={styles.buttons}>
            {shown && (
              <>
                <span className={styles.save}>
                  <IconButton icon="download" label={t('label_save_picture')} isBusy={way === 'save'} onPress={() => send('save')} />
                </span>
                <span className={styles.share}>
                  <IconButton icon="share" label={t('label_share')} isBusy={way === 'share'} onPress={() => send('share')} />
                </span>
              </>
            )}
          </footer>
        </>
      )}
    </main>
  );
}
