/*
 * Shows one document picture in a layer that is open as long as a slot is given. The slot's own
 * blob is preferred and `load` is asked only when there is none; the result then passes through
 * the states of `useLoadedPicture`.
 */
import { type ReactNode, useCallback } from 'react';
import { isUnreached } from '../../backend/http/callOutcome';
import { Loader } from '../../design/controls/Loader';
import { EmptyView } from '../../design/feedback/EmptyView';
import { ErrorView } from '../../design/feedback/ErrorView';
import { PictureLayer } from '../../design/layers/PictureLayer';
import { useLoadedPicture } from '../../design/pictures/useLoadedPicture';
import { ZoomableImage } from '../../design/pictures/ZoomableImage';
import { useTexts } from '../../l10n/useTexts';
import type { DocumentPictureSlot } from './documents';

interface Props {
  readonly title: string;
  /** Closed if undefined. */
  readonly slot: DocumentPictureSlot | undefined;
  readonly load: (fileId: string) => Promise<Blob>;
  readonly onClose: () => void;
}

/** A picture of a document in full screen. */
export function PictureViewer({ title, slot, load, onClose }: Props) {
  return (
    <PictureLayer isOpen={slot !== undefined} onClose={onClose} title={title}>
      {slot && <Picture slot={slot} load={load} title={title} />}
    </PictureLayer>
  );
}

function Picture({ slot: { picture, id }, load, title }: { readonly slot: DocumentPictureSlot } & Pick<Props, 'load' | 'title'>) {
  const { t } = useTexts();
  // The callback keeps its identity until the picture, the loader or the id changes, so a plain
  // re-render does not hand the hook a new loader. Being async, it gives a promise for a local
  // blob too.
  const [state, retry] = useLoadedPicture(useCallback(async () => picture ?? load(id ?? ''), [picture, load, id]));
  // Only a failure that counts as unreached offers a retry; other failures show the picture as
  // broken.
  return state.when<ReactNode>({
    loading: () => <Loader />,
    empty: () => null,
    data: (url) => <ZoomableImage src={url} alt={title} />,
    error: (failure) =>
      isUnreached(failure) ? (
        // The picture also loads again by itself.
        <ErrorView failure={failure} onRetry={retry} onRecover={() => undefined} />
      ) : (
        <EmptyView icon="image" text={t('uploaded_doc_broken')} />
      ),
  });
}
