import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { FileSlot } from '../../design/controls/FileSlot';
import { Notice } from '../../design/feedback/Notice';
import { ActionSheet } from '../../design/layers/ActionSheet';
import { useTexts } from '../../l10n/useTexts';
import styles from './DocumentPictures.module.css';
import { documentDescription } from './documentDescription';
import { documentLook } from './documentLook';
import { type DocumentPictureSlot, type DocumentTypeSettings, isComplete, isFilled } from './documents';
import { UploadedPicture } from './UploadedPicture';

interface Props {
  readonly document: DocumentTypeSettings;
  /** Index of the picture that is being processed. */
  readonly fitting: number | undefined;
  readonly loadPicture: (fileId: string) => Promise<Blob>;
  /** The user is about to take or choose a picture. */
  readonly onStart: () => unknown;
  readonly onCamera: (isOpen: boolean) => unknown;
  readonly onPick: (index: number, file: File) => unknown;
  readonly onRemove: (index: number) => unknown;
  readonly onOpen: (slot: DocumentPictureSlot) => unknown;
  /** The phone has ended the page while its camera was open. */
  readonly isPhotoLost: boolean;
  /** Pictures cannot be changed during the upload. */
  readonly isSending: boolean;
}

/** All pictures of a document in one list, so that none is overlooked. */
export function DocumentPictures(props: Props) {
  const { document, fitting, loadPicture, onStart, onCamera, onPick, onRemove, onOpen, isPhotoLost, isSending } = props;
  const { t, message } = useTexts();
  const [asking, setAsking] = useState<number>();
  /** Kept while the phone's camera or gallery is open. */
  const target = useRef(0);
  const camera = useRef<HTMLInputElement>(null);
  const gallery = useRef<HTMLInputElement>(null);
  const { id, pictures, title } = document;
  const { ask, note, shape, sides } = documentLook(id);
  const asked = documentDescription(document, message);
  const slots = useRef<HTMLDivElement>(null);
  const next = pictures.indexOf(undefined);
  const isSent = isComplete(document);
  const isEmpty = next === 0 && !pictures.some(Boolean);

  useEffect(() => {
    if (next > 0) slots.current?.children[next]?.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
  }, [next]);

  const cancel = useEffectEvent(() => onCamera(false));
  useEffect(() => {
    const input = camera.current;
    input?.addEventListener('cancel', cancel);
    return () => input?.removeEventListener('cancel', cancel);
  }, []);

  const labelOf = (index: number): string => {
    const side = sides[index];
    return side ? t(side) : message(title);
  };

  const start = (index: number): void => {
    onStart();
    target.current = index;
    setAsking(index);
  };

  const takePhoto = (): void => {
    onCamera(true);
    camera.current?.click();
  };

  return (
    <>
      {isPhotoLost && !isFilled(document) && (
        <div className={styles.lost}>
          <Notice>{t('realaccount_photo_lost')}</Notice>
        </div>
      )}
      {!isSent && <p className={styles.ask}>{isEmpty ? (asked ?? (ask ? t(ask) : message(title))) : t('realaccount_id_uploaded_note')}</p>}
      <div ref={slots} className={styles.slots}>
        {pictures.map((slot, index) => {
          const isNext = index === 0 || pictures[index - 1] !== undefined;
          const isStored = Boolean(slot?.id);
          // The broker accepts no further picture of an uploaded document.
          if (isSent && !slot) return null;
          return (
            <FileSlot
              // biome-ignore lint/suspicious/noArrayIndexKey: the sides of a document never move
              key={index}
              label={labelOf(index)}
              isLabelShown={pictures.length > 1}
              shape={shape}
              onAdd={isNext ? () => start(index) : undefined}
              isBusy={fitting === index}
              onOpen={() => slot && onOpen(slot)}
              onRemove={isStored || isSending ? undefined : () => onRemove(index)}
            >
              {slot && <UploadedPicture slot={slot} load={loadPicture} />}
            </FileSlot>
          );
        })}
      </div>
      {!isFilled(document) && !isSent && <p className={styles.note}>{t(note)}</p>}
      <ActionSheet
        isOpen={asking !== undefined}
        onClose={() => setAsking(undefined)}
        label={labelOf(target.current)}
        actions={[
          { text: t('realaccount_take_pict'), icon: 'camera', onPress: takePhoto },
          { text: t('realaccount_gallery'), icon: 'image', onPress: () => gallery.current?.click() },
        ]}
      />
      {[camera, gallery].map((input) => (
        <input
          key={input === camera ? 'camera' : 'gallery'}
          ref={input}
          type="file"
          hidden
          accept="image/*"
          {...(input === camera ? { capture: 'environment' as const } : {})}
          onChange={({ target: picked }) => {
            const [file] = picked.files ?? [];
            // Allows choosing the same file again.
            picked.value = '';
            if (input === camera) onCamera(false);
            if (file) onPick(target.current, file);
          }}
        />
      ))}
    </>
  );
}
