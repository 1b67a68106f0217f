import { useState } from 'react';
import { urlOf } from '../../core/routing/urlOf';
import { ButtonLink } from '../../design/controls/ButtonLink';
import { IconButton } from '../../design/controls/IconButton';
import { EmptyView } from '../../design/feedback/EmptyView';
import { PageLayer } from '../../design/layers/PageLayer';
import { Screen } from '../../design/page/Screen';
import { AddressBar } from '../../design/web/AddressBar';
import { useTexts } from '../../l10n/useTexts';
import styles from './PaymentTabLayer.module.css';

interface Props {
  /** Closed without it. */
  readonly url: string | undefined;
  /** The user has opened it before a reload. */
  readonly isResumed?: boolean | undefined;
  readonly onClose: () => void;
}

/** Leads to a payment page that opens in a tab of its own, and stays until the result is known. */
export function PaymentTabLayer({ url, isResumed = false, onClose }: Props) {
  return (
    <PageLayer isOpen={url !== undefined} onClose={onClose} label={url && urlOf(url)?.host}>
      {url && <PaymentTab key={url} url={url} isResumed={isResumed} onClose={onClose} />}
    </PageLayer>
  );
}

function PaymentTab({ url, isResumed, onClose }: Required<Props> & { readonly url: string }) {
  const { t } = useTexts();
  const [isOpened, setOpened] = useState(isResumed);
  const address = urlOf(url);
  const host = address?.host ?? '';
  return (
    <Screen bar={<AddressBar address={address} />} actions={<IconButton icon="close" label={t('label_close')} onPress={onClose} />}>
      <EmptyView
        isPage
        icon={isOpened ? 'clock' : 'card'}
        tone={isOpened ? 'warn' : 'primary'}
        title={isOpened ? t('deposit_tab_waiting_title') : t('deposit_tab_title', { host })}
        text={isOpened ? t('deposit_tab_waiting_text') : t('deposit_tab_text')}
      >
        <div className={styles.link}>
          <ButtonLink url={url} onPress={() => setOpened(true)}>
            {isOpened ? t('deposit_tab_open_again') : t('deposit_tab_open')}
          </ButtonLink>
        </div>
      </EmptyView>
    </Screen>
  );
}
