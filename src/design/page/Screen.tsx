import type { ReactNode } from 'react';
import { useValue } from '../../core/state/useHolder';
import { useTexts } from '../../l10n/useTexts';
import { IconButton } from '../controls/IconButton';
import { ToastPlace } from '../toastPlace/ToastPlace';
import { ToastRoom } from '../toastPlace/ToastRoom';
import { BusyOverlay } from './BusyOverlay';
import { busy } from './busy';
import { PageTitle } from './PageTitle';
import styles from './Screen.module.css';

interface Props {
  readonly title?: string | undefined;
  /** Title for the browser's tab and for screen readers, if the page shows none here. */
  readonly name?: string | undefined;
  /** Tells pages with the same title apart, for screen readers and in the browser's tab. */
  readonly titleDetail?: string | undefined;
  readonly subtitle?: ReactNode;
  readonly onBack?: (() => unknown) | undefined;
  /** Buttons at the end of the bar. */
  readonly actions?: ReactNode;
  /** Replaces the title. */
  readonly bar?: ReactNode;
  /** Stays in place while the content scrolls. */
  readonly footer?: ReactNode;
  readonly isBusy?: boolean | undefined;
  /** For lists that reach from edge to edge and have their own padding. */
  readonly hasNoPadding?: boolean | undefined;
  readonly children?: ReactNode;
}

/** The frame of a page: bar, scrolling content and footer. */
export function Screen({ title, titleDetail, name, subtitle, onBack, actions, bar, footer, isBusy, hasNoPadding, children }: Props) {
  const { t } = useTexts();
  const isWorking = useValue(busy.layers).page > 0;
  return (
    <div className={styles.screen}>
      {(title || onBack || actions || bar) && (
        <header className={styles.bar} data-bar data-back={onBack ? true : undefined}>
          {onBack && <IconButton icon="back" label={t('label_back')} onPress={onBack} />}
          {bar ?? (
            <div className={styles.titles}>
              {title && (
                <PageTitle className={styles.title} detail={titleDetail}>
                  {title}
                </PageTitle>
              )}
              {subtitle && <p className={styles.subtitle}>{subtitle}</p>}
            </div>
          )}
          {actions && <div className={styles.actions}>{actions}</div>}
        </header>
      )}
      <main className={styles.content} data-bare={hasNoPadding || undefined} data-scroll-restoration-id="page">
        {name && <PageTitle isSpoken>{name}</PageTitle>}
        {children}
        <ToastRoom />
      </main>
      <ToastPlace />
      {footer && <footer className={styles.footer}>{footer}</footer>}
      <BusyOverlay isOpen={isBusy || isWorking} />
    </div>
  );
}
