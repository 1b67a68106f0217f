import { useTexts } from '../../l10n/useTexts';
import { IconButton } from '../controls/IconButton';
import { Screen } from '../page/Screen';
import type { ModalProps } from './Modal';
import { PageLayer } from './PageLayer';
import styles from './PictureLayer.module.css';

interface Props extends ModalProps {
  readonly title: string | undefined;
}

/** A picture in full screen on a dark background. */
export function PictureLayer({ title, children, ...modal }: Props) {
  const { t } = useTexts();
  return (
    <PageLayer {...modal} label={title ?? t('label_enlarge_picture')}>
      <div className={styles.stage} data-theme="dark">
        <Screen title={title} actions={<IconButton icon="close" label={t('label_close')} onPress={modal.onClose} />} hasNoPadding>
          {children}
        </Screen>
      </div>
    </PageLayer>
  );
}
