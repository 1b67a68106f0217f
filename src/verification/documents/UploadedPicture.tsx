import { useCallback } from 'react';
import { LoadedImage } from '../../design/controls/LoadedImage';
import { Icon } from '../../design/icons/Icon';
import { useTexts } from '../../l10n/useTexts';
import type { DocumentPictureSlot } from './documents';
import styles from './UploadedPicture.module.css';

interface Props {
  readonly slot: DocumentPictureSlot;
  /** Only the client may fetch it. */
  readonly load: (fileId: string) => Promise<Blob>;
}

/** One picture of a document, taken here or kept by the broker. What it shows says the button around it. */
export function UploadedPicture({ slot: { id, picture }, load }: Props) {
  const { t } = useTexts();
  const loadPicture = useCallback(async () => picture ?? load(id ?? ''), [picture, load, id]);
  const broken = (
    <span className={styles.broken}>
      <Icon name="image" size={32} />
      {t('uploaded_doc_broken')}
    </span>
  );
  return <LoadedImage load={loadPicture} width="100%" height="100%" fallback={broken} />;
}
