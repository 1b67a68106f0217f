import { useCallback } from 'react';
import { Loader } from '../../design/controls/Loader';
import { useLoadedPicture } from '../../design/controls/useLoadedPicture';
import { ZoomableImage } from '../../design/controls/ZoomableImage';
import { Sheet } from '../../design/feedback/Sheet';
import { useTexts } from '../../l10n/useTexts';
import type { DocumentPictureSlot } from './documents';

interface Props {
  readonly title: string;
  /** None: closed. */
  readonly slot: DocumentPictureSlot | undefined;
  readonly load: (fileId: string) => Promise<Blob>;
  readonly onClose: () => void;
}

/** A picture of a document, large enough to read it. */
export function PictureViewer({ title, slot, load, onClose }: Props) {
  return (
    <Sheet isOpen={slot !== undefined} onClose={onClose} title={title} isTall>
      {slot && <Picture slot={slot} load={load} title={title} />}
    </Sheet>
  );
}

function Picture({ slot: { picture, id }, load, title }: { readonly slot: DocumentPictureSlot } & Pick<Props, 'load' | 'title'>) {
  const { t } = useTexts();
  const url = useLoadedPicture(useCallback(async () => picture ?? load(id ?? ''), [picture, load, id]));
  if (url === undefined) return <Loader />;
  return url === null ? <p>{t('uploaded_doc_broken')}</p> : <ZoomableImage src={url} alt={title} />;
}
