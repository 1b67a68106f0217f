/*
 * Connects the verification screens to a `UserVerifyHolder`, which receives the user's actions as
 * events and supplies the state drawn here. Until that state has data, the page shows a
 * placeholder or an error with a retry; afterwards `VerificationStep` draws the current step. The
 * page itself keeps only which picture is open and which way of leaving awaits an answer. Title,
 * back action and the postpone button are worked out here once and handed down, so the steps share
 * them.
 */
import { useState } from 'react';
import { HttpClient } from '../../backend/http/httpClient';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import type { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useHolder, useHolderState, useValue } from '../../core/state/useHolder';
import { Button } from '../../design/controls/Button';
import { ProgressBar } from '../../design/feedback/ProgressBar';
import { StateView } from '../../design/feedback/StateView';
import { useDraft } from '../../design/form/useDraft';
import { ConfirmSheet } from '../../design/layers/ConfirmSheet';
import { useBackButton } from '../../design/layers/useBackButton';
import { useTexts } from '../../l10n/useTexts';
import { Analytics } from '../../platform/analytics/analytics';
import { Countries } from '../../platform/countries/countries';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import { UserService } from '../../session/model/userService';
import { DocumentStepsSkeleton } from './DocumentStepsSkeleton';
import { previousFillStep } from './documentFields';
import { type DocumentKey, type DocumentPictureSlot, dueCategory } from './documents';
import { DocumentsRepository } from './documentsRepository';
import { fitPicture } from './fitPicture';
import { PictureViewer } from './PictureViewer';
import { UnsentDocumentsKey } from './unsentDocuments';
import { chosenDocument, UserVerifyHolder } from './userVerifyHolder';
import { VerificationStep } from './VerificationStep';

/** Upload of documents that prove identity, address or ownership of a bank card. */
export function UserVerifyPage({ params: { flow } }: PageProps<typeof routes.userVerify>) {
  const client = useService(HttpClient);
  const users = useService(UserService);
  const countries = useService(Countries);
  const navigation = useService(NavigationKey);
  const analytics = useService(Analytics);
  const log = useService(Loggers).get('flowRegistration');
  const { t, message } = useTexts();
  const unsent = useService(UnsentDocumentsKey);
  const photographed = useDraft<DocumentKey>('photographed');
  // The initializer runs once per mounted page, so the holder and the picture viewer use the same
  // repository across renders.
  const [documents] = useState(() => new DocumentsRepository(client));
  const holder = useHolder(
    () => new UserVerifyHolder({ flow, documents, fitPicture, users, countries, navigation, analytics, unsent, photographed, log }),
  );
  const state = useHolderState(holder);
  /** Set while the user is asked whether to discard their pictures. */
  const [leaving, setLeaving] = useState<'back' | 'later'>();
  // The whole slot is kept, not its position, because the viewer needs its blob or its file id.
  // Undefined closes the viewer.
  const [opened, setOpened] = useState<DocumentPictureSlot>();
  const countryList = useValue(countries.list);
  const user = useValue(users.user);

  // Taken off the holder and called on its own, so `add` must work without `this`.
  const { add } = holder;
  const { data } = state;
  // Undefined both before the data arrives and while no document is chosen; the title then falls
  // back to a general one.
  const document = data && chosenDocument(data);
  // The result of `dueCategory` is a position, not a category id: 1 is the second category.
  // Position 0, nothing due and missing data all give the identity title and the `_poi` screen
  // name.
  const isAddress = data !== undefined && dueCategory(data.categories) === 1;
  const title = document ? message(document.title) : t(isAddress ? 'realaccount_proof_of_address' : 'realaccount_identity_verification');

  // Counts only pictures held as blobs. An empty slot or one that has just a stored file does not
  // lead to the question about discarding.
  const hasPictures = document?.pictures.some((slot) => slot?.picture) ?? false;
  const fillInLater = () => add({ type: 'UserVerifyRemoveSelectedTypeEvent', title });

  const cancelUpload = () => add({ type: 'CancelUpload' });

  // The order matters: a running upload is cancelled before anything else, then unsent pictures on
  // the `images` step raise the question, and only then does the holder go one step back. Without
  // data there is no step to go back to, so the page itself is left.
  const goBack = (): void => {
    // Compared with undefined because a progress of 0 already means that an upload is running.
    if (data?.sent !== undefined) void cancelUpload();
    else if (data?.fillStep === 'images' && hasPictures) setLeaving('back');
    else if (data) void add({ type: 'DocFillStepBackPressedEvent' });
    else navigation.pop();
  };
  // On the first step of the bank card the back button leaves the page, which the browser does by itself.
  const isWayOut = flow === 'payment' && data && !previousFillStep(data.fillStep) && !hasPictures;
  // The handler is set only while a document is chosen. On the list of steps it is undefined,
  // though the `onBack` of the frame still calls `goBack`.
  useBackButton(document && !isWayOut ? goBack : undefined);

  const frame = {
    title,
    onBack: goBack,
    screenName: isAddress ? 'UserVerifyPage_poa' : 'UserVerifyPage_poi',
  };
  // One slot for two purposes: progress and cancel during an upload, otherwise the postpone
  // button, which asks first if there are pictures to lose.
  const later =
    data?.sent !== undefined ? (
      <>
        <ProgressBar value={data.sent} label={title} />
        <Button variant="text" size="large" onPress={cancelUpload}>
          {t('button_title_cancel')}
        </Button>
      </>
    ) : (
      <Button variant="text" size="large" onPress={() => (hasPictures ? setLeaving('later') : fillInLater())}>
        {t('realaccount_fill_later')}
      </Button>
    );

  return (
    <>
      {data ? (
        <StateView state={state}>
          {(shown) => (
            <VerificationStep
              {...{ holder, frame, later, documents }}
              data={shown}
              countries={countryList}
              status={user?.statusNumber}
              onOpenPicture={setOpened}
            />
          )}
        </StateView>
      ) : (
        <SupportScreen {...frame}>
          <StateView state={state} loading={<DocumentStepsSkeleton />} onRetry={() => add({ type: 'SetDocForms' })}>
            {() => null}
          </StateView>
        </SupportScreen>
      )}
      <PictureViewer title={title} slot={opened} load={documents.loadPicture} onClose={() => setOpened(undefined)} />
      <ConfirmSheet
        isOpen={leaving !== undefined}
        title={t('realaccount_doc_upload_backbutton_alert_title')}
        onClose={() => setLeaving(undefined)}
        onConfirm={() => {
          // Clearing the state closes the sheet, but `leaving` keeps this render's value, so the
          // next line can still tell `later` from `back`.
          setLeaving(undefined);
          void (leaving === 'later' ? fillInLater() : add({ type: 'DiscardPictures' }));
        }}
      >
        {t('realaccount_doc_upload_backbutton_alert_text')}
      </ConfirmSheet>
      <ConfirmSheet
        isOpen={data?.isAccessMissing === true}
        confirmText={t('common_ok')}
        hasCancel={false}
        onClose={() => add({ type: 'AccessMissingSeenEvent' })}
        onConfirm={() => add({ type: 'AccessMissingSeenEvent' })}
      >
        {t('image_picker_get_image_failed')}
      </ConfirmSheet>
    </>
  );
}
