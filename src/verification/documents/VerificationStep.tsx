/*
 * Chooses the screen for the current state of a verification: the list of steps without a chosen
 * document, the picture step for `images`, and a form for the other fill steps. It holds no state
 * of its own; input goes to the holder as events, and the holder's next data decides what is
 * drawn. The postpone element from the page comes last in the footers built here.
 */
import type { ReactNode } from 'react';
import { Button } from '../../design/controls/Button';
import { toasts } from '../../design/feedback/toasts';
import { useTexts } from '../../l10n/useTexts';
import type { Country } from '../../platform/countries/country';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import type { User } from '../../session/model/user';
import { DocumentFieldsForm } from './DocumentFieldsForm';
import { DocumentPictures } from './DocumentPictures';
import { DocumentSteps } from './DocumentSteps';
import { bankCard } from './documentCategories';
import { documentFields } from './documentFields';
import { type DocumentPictureSlot, type DocumentTypeSettings, dueCategory, isComplete, isFilled } from './documents';
import type { DocumentsRepository } from './documentsRepository';
import { chosenDocument, type UserVerifyData, type UserVerifyHolder } from './userVerifyHolder';

interface Props {
  readonly holder: UserVerifyHolder;
  readonly data: UserVerifyData;
  readonly documents: Pick<DocumentsRepository, 'loadPicture'>;
  readonly countries: readonly Country[];
  readonly status: User['statusNumber'] | undefined;
  /**
   * `onBack` has a second use: the next button of a completed document calls it too.
   */
  readonly frame: { readonly title: string; readonly onBack: () => void; readonly screenName: string };
  /**
   * Button that postpones the verification. During an upload, its progress and the button that cancels it. Always the last one: the
   * main button of a step must not be where this one was, nor the other way round.
   */
  readonly later: ReactNode;
  readonly onOpenPicture: (slot: DocumentPictureSlot) => void;
}

/**
 * There is no entry for `images`, because that step returns before a heading is looked up. The
 * literal types let the compiler check the keys passed to `t`.
 */
const bankHeadings = {
  fields: 'payment_verification_doc_fields_title',
  extraFields: 'payment_verification_doc_extra_fields_title',
} as const;

/** The current step of a verification: select a document, enter its data or upload its pictures. */
export function VerificationStep(props: Props) {
  const { holder, data, documents, countries, status, frame, later, onOpenPicture } = props;
  const { t } = useTexts();
  const { add } = holder;
  const { categories, chosen, fillStep, today } = data;
  const document = chosenDocument(data);
  // Both values are needed below: `document` has the settings and `chosen` the ids that select the
  // fields. The postpone button is left out once no category is due, since nothing remains to
  // postpone.
  if (!document || !chosen) {
    return (
      <SupportScreen {...frame} footer={dueCategory(categories) === undefined ? undefined : later}>
        <DocumentSteps categories={categories} status={status} onChoose={(key) => add({ type: 'SetUserVerifyEvent', ...key })} />
      </SupportScreen>
    );
  }
  // Has to come before the form: it narrows `fillStep` to the two keys of `bankHeadings`.
  if (fillStep === 'images') return <PicturesStep {...props} document={document} />;
  // The key makes React build a new form when `fields` changes to `extraFields`, so local state of
  // the first form does not leak into the second. Changes go through `add`, while confirming
  // returns the result of `holder.send` to the form.
  return (
    <DocumentFieldsForm
      key={fillStep}
      frame={frame}
      heading={t(chosen.categoryId === bankCard ? bankHeadings[fillStep] : 'verification_doc_fields_page_title')}
      document={document}
      fields={documentFields(chosen.categoryId, chosen.typeId, fillStep)}
      today={today}
      countries={countries}
      loadPicture={documents.loadPicture}
      onOpenPicture={onOpenPicture}
      onChange={(fieldValues) => add({ type: 'SaveDocFieldValueEvent', fieldValues })}
      onConfirm={() => holder.send({ type: 'CompleteDocFillStepEvent' })}
      later={later}
    />
  );
}

/**
 * The footer follows the document. A complete one offers only the way on. Otherwise the continue
 * button appears with the first occupied slot, stays disabled until `isFilled` holds and is busy
 * during the upload, with `later` below it.
 */
function PicturesStep({
  holder,
  data,
  documents,
  frame,
  later,
  onOpenPicture,
  document,
}: Props & { readonly document: DocumentTypeSettings }) {
  const { t } = useTexts();
  const { add } = holder;
  const { fitting } = data;
  // A progress of 0 counts as sending, so the value must not be tested for truthiness.
  const isSending = data.sent !== undefined;
  return (
    <SupportScreen
      {...frame}
      footer={
        isComplete(document) ? (
          <Button onPress={frame.onBack}>{t('label_next')}</Button>
        ) : (
          <>
            {document.pictures.some(Boolean) && (
              <Button isDisabled={!isFilled(document)} isBusy={isSending} onPress={() => add({ type: 'CompleteDocFillStepEvent' })}>
                {t('button_title_continue')}
              </Button>
            )}
            {later}
          </>
        )
      }
    >
      <DocumentPictures
        document={document}
        fitting={fitting}
        isSending={isSending}
        loadPicture={documents.loadPicture}
        isPhotoLost={data.isPhotoLost}
        onStart={() => add({ type: 'StartPicture' })}
        onCamera={(isOpen) => add({ type: 'CameraChanged', isOpen })}
        onPick={(index, file) => {
          // The error of the previous file must not cover this one.
          toasts.hide();
          // Runs after the toast is hidden; in the other order, an error raised at once for this
          // file could be hidden as well.
          void add({ type: 'PicturePicked', index, file });
        }}
        onRemove={(index) => add({ type: 'RemovePicture', index })}
        onOpen={onOpenPicture}
      />
    </SupportScreen>
  );
}
