import { useCallback, useEffect } from 'react';
import { isUnreached } from '../../backend/http/callOutcome';
import { Icon } from '../../design/icons/Icon';
import { LoadedImage } from '../../design/pictures/LoadedImage';
import { useTexts } from '../../l10n/useTexts';
import type { DocumentPictureSlot } from './documents';
import styles from './UploadedPicture.module.css';

interface Props {
  readonly slot: DocumentPictureSlot;
  /** Only its owner may load it. */
  readonly load: (fileId: string) => Promise<Blob>;
}

/** A picture of a document, taken here or stored by the broker. The button around it has the label. */
export function UploadedPicture({ slot: { id, picture }, load }: Props) {
  const loadPicture = useCallback(async () => picture ?? load(id ?? ''), [picture, load, id]);
  return (
    <LoadedImage
      load={loadPicture}
      width="100%"
      height="100%"
      fallback={(failure, retry) => <NoPicture isUnreached={isUnreached(failure)} onRetry={retry} />}
    />
  );
}

function NoPicture({ isUnreached, onRetry }: { readonly isUnreached: boolean; readonly onRetry: () => void }) {
  const { t } = useTexts();
  useEffect(() => {
    // The viewer loads the picture again, so a failed thumbnail is retried when it closes.
    document.addEventListener('close', onRetry, { capture: true });
    return () => document.removeEventListener('close', onRetry, { capture: true });
  }, [onRetry]);
  return (
    <span className={styles.broken}>
      <Icon name={isUnreached ? 'offline' : 'image'} size={32} />
      {t(isUnreached ? 'check_connection_and_try_again' : 'uploaded_doc_broken')}
    </span>
  );
}
