import { mayBeDone } from '../../backend/http/callOutcome';
import { RequestCanceledException } from '../../backend/http/failures';
import { brokerClock } from '../../core/brokerClock';
import { SubmitCancelled } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import { randomId } from '../../core/randomId';
import type { Navigation } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import { twoDigits } from '../../core/twoDigits';
import type { Analytics } from '../../platform/analytics/analytics';
import type { Countries } from '../../platform/countries/countries';
import type { UserService } from '../../session/model/userService';
import type { UserVerificationFlow } from '../model/moneyRules';
import { userCountry } from '../model/userCountry';
import { type DocumentFieldValues, nextFillStep, previousFillStep, type VerificationDocFillStep } from './documentFields';
import {
  bankCardDocument,
  type DocumentCategorySettings,
  type DocumentKey,
  type DocumentPictureSlot,
  type DocumentTypeSettings,
  dueCategory,
  emptySlots,
  isComplete,
  isFilled,
  paymentVerificationCategory,
  type UserVerifyDocument,
  withDocument,
  withStoredFiles,
} from './documents';
import type { DocumentsRepository } from './documentsRepository';
import { PictureAccessFailure } from './fitPicture';
import type { UnsentDocument } from './unsentDocuments';

type UserVerifyEvent =
  | { readonly type: 'SetDocForms' }
  | ({ readonly type: 'SetUserVerifyEvent' } & DocumentKey)
  | { readonly type: 'StartPicture' }
  | { readonly type: 'CameraChanged'; readonly isOpen: boolean }
  | { readonly type: 'PicturePicked'; readonly index: number; readonly file: File }
  | { readonly type: 'RemovePicture'; readonly index: number }
  | { readonly type: 'AccessMissingSeenEvent' }
  | { readonly type: 'DiscardPictures' }
  | { readonly type: 'SaveDocFieldValueEvent'; readonly fieldValues: DocumentFieldValues }
  | { readonly type: 'CompleteDocFillStepEvent' }
  | { readonly type: 'DocFillStepBackPressedEvent' }
  | { readonly type: 'CancelUpload' }
  | { readonly type: 'UserVerifyRemoveSelectedTypeEvent'; readonly title: string };

export interface UserVerifyData {
  readonly categories: readonly DocumentCategorySettings[];
  /** The selected document; undefined shows the list. */
  readonly chosen: DocumentKey | undefined;
  readonly fillStep: VerificationDocFillStep;
  /** Index of the picture that is being processed. */
  readonly fitting: number | undefined;
  /** Local date, as `2030-05-17`: no document may have expired before. */
  readonly today: string;
  /** The phone has denied access to a picture. */
  readonly isAccessMissing: boolean;
  /** The phone has ended the page while its camera was open. */
  readonly isPhotoLost: boolean;
  /** Share of the upload that has been sent, from 0 to 1; undefined without an upload. */
  readonly sent: number | undefined;
}

interface Services {
  readonly flow: UserVerificationFlow;
  readonly documents: Pick<DocumentsRepository, 'getDocumentsSettings' | 'getDocuments' | 'uploadDocument'>;
  readonly fitPicture: (file: Blob) => Promise<Blob>;
  readonly users: Pick<UserService, 'user' | 'refresh'>;
  readonly countries: Pick<Countries, 'load' | 'byId' | 'byPhone'>;
  readonly navigation: Pick<Navigation, 'replace' | 'pop'>;
  readonly analytics: Pick<Analytics, 'logEvent'>;
  /** Restores a document after a visit to another page. */
  readonly unsent: Map<UserVerificationFlow, UnsentDocument>;
  /** The document for which the phone's camera is open. */
  readonly photographed: {
    readonly read: () => DocumentKey | undefined;
    readonly write: (key: DocumentKey) => void;
    readonly clear: () => void;
  };
  readonly log: Logger;
}

/** Documents that prove identity; all others prove the address. */
const ofPerson: ReadonlySet<number> = new Set([3, 10, 11]);

const dayOf = (date: Date): string => [date.getFullYear(), date.getMonth() + 1, date.getDate()].map(twoDigits).join('-');

export function chosenDocument({ categories, chosen }: Pick<UserVerifyData, 'categories' | 'chosen'>): DocumentTypeSettings | undefined {
  const category = categories.find(({ categoryId }) => categoryId === chosen?.categoryId);
  return category?.types.find(({ id }) => id === chosen?.typeId);
}

/** Guides the user through the required documents. */
export class UserVerifyHolder extends StateHolder<UserVerifyEvent, UserVerifyData, Services> {
  protected readonly name = 'UserVerifyBloc';
  protected override readonly eventSuffix = 'UserVerifyEvent';
  #upload: AbortController | undefined;
  /** Identifies the shown document to the broker until the result of its upload is known. */
  #requestId: string | undefined;

  constructor(services: Services) {
    super(services, { isLoading: true }, { type: 'SetDocForms' });
  }

  protected readonly handlers: Handlers<UserVerifyEvent> = {
    SetDocForms: async () => {
      const { flow, users, countries } = this.services;
      this.change({ isLoading: true });
      const country = userCountry(users.user.value, countries);
      const [asked, stored] = await Promise.all([
        flow === 'payment' ? [paymentVerificationCategory] : this.services.documents.getDocumentsSettings(),
        this.#storedDocuments(),
      ]);
      const known = stored.reduce(withStoredFiles, asked);
      const areAllSent = flow === 'kyc' && dueCategory(known) === undefined;
      // Nobody reviews them although they are complete: they have expired. The user's record may be older than they are.
      const isExpired = areAllSent && users.user.value?.statusNumber === 'pending' && (await users.refresh()).statusNumber === 'pending';
      const categories = isExpired ? asked : known;
      const start = {
        fillStep: 'images',
        fitting: undefined,
        sent: undefined,
        isAccessMissing: false,
        isPhotoLost: false,
        today: dayOf(new Date(brokerClock.now())),
      } as const;
      this.change({ isLoading: false, data: { ...start, categories, chosen: flow === 'payment' ? bankCardDocument : undefined } });
      this.#restore();
      this.#reopenPhotographed();
      // Prefills the country of the bank.
      const paymentCountry = (await country)?.name;
      if (flow === 'payment' && paymentCountry && !this.#document?.fieldValues.paymentCountry)
        this.#changeDocument(({ fieldValues }) => ({ fieldValues: { paymentCountry, ...fieldValues } }));
    },

    SetUserVerifyEvent: ({ categoryId, typeId }) => this.changeData({ chosen: { categoryId, typeId }, fillStep: 'images' }),

    StartPicture: () => {
      const document = this.#document;
      if (!document) return;
      const parameters = { poi_or_poa: ofPerson.has(document.id) ? 'poi' : 'poa', document_name: document.title.defaultValue };
      this.services.analytics.logEvent('kyc_start_uploading_image', parameters);
    },

    CameraChanged: ({ isOpen }) => {
      const chosen = this.state.data?.chosen;
      if (isOpen && chosen) this.services.photographed.write(chosen);
      else this.services.photographed.clear();
    },

    PicturePicked: async ({ index, file }) => {
      const chosen = this.state.data?.chosen;
      this.changeData({ fitting: index });
      try {
        const picture = await this.services.fitPicture(file);
        // If the user has left the document, its pictures were discarded.
        if (this.state.data?.chosen === chosen) this.#putPicture(index, { name: file.name.replace(/(\.[^.]*)?$/, '.jpg'), picture });
      } catch (error) {
        if (!(error instanceof PictureAccessFailure)) throw error;
        this.services.log.exception('Not enough rights. Error: ', error, 'BuildDocsCategoryPage');
        this.changeData({ isAccessMissing: true });
      } finally {
        this.changeData({ fitting: undefined });
      }
    },

    AccessMissingSeenEvent: () => this.changeData({ isAccessMissing: false }),

    RemovePicture: ({ index }) => this.#putPicture(index, undefined),

    DiscardPictures: () => this.#discard(),

    SaveDocFieldValueEvent: ({ fieldValues }) =>
      this.#changeDocument((document) => ({ fieldValues: { ...document.fieldValues, ...fieldValues } })),

    CompleteDocFillStepEvent: async () => {
      const { data } = this.state;
      const document = this.#document;
      if (!data?.chosen || data.sent !== undefined || !document || !isFilled(document)) throw new SubmitCancelled();
      const next = nextFillStep(data.chosen.categoryId, document.id, data.fillStep);
      if (next) {
        this.changeData({ fillStep: next });
        return;
      }
      this.changeData({ sent: 0 });
      try {
        await this.#send(data.chosen, document);
      } catch (error) {
        this.changeData({ sent: undefined });
        // Cancelled by the user, who stays on the page.
        if (error instanceof RequestCanceledException) throw new SubmitCancelled();
        if (!mayBeDone(error)) this.#requestId = undefined;
        throw error;
      }
    },

    CancelUpload: () => this.#upload?.abort(),

    DocFillStepBackPressedEvent: () => {
      const { fillStep, chosen } = this.state.data ?? {};
      const previous = fillStep && previousFillStep(fillStep);
      if (previous) this.changeData({ fillStep: previous });
      else if (!chosen || this.services.flow === 'payment') this.services.navigation.pop();
      else this.changeData({ chosen: undefined });
    },

    UserVerifyRemoveSelectedTypeEvent: ({ title }) => {
      const { analytics, navigation } = this.services;
      analytics.logEvent('kyc_interrupted_by_user', { screen_name: title });
      this.#discard();
      navigation.pop();
    },
  };

  /** Keeps what the user has not sent yet, for when they return to the page. */
  override dispose(): void {
    const { unsent, flow } = this.services;
    const { chosen, fillStep } = this.state.data ?? {};
    const document = this.#document;
    if (chosen && fillStep && document?.pictures.some((slot) => slot?.picture)) {
      const { pictures, fieldValues } = document;
      unsent.set(flow, { ...chosen, fillStep, pictures, fieldValues, requestId: this.#requestId });
    }
    super.dispose();
  }

  #restore(): void {
    const { unsent, flow } = this.services;
    const document = unsent.get(flow);
    unsent.delete(flow);
    const { data } = this.state;
    if (!document || !data) return;
    const { categoryId, typeId, fillStep, pictures, fieldValues, requestId } = document;
    const chosen = { categoryId, typeId };
    const settings = chosenDocument({ ...data, chosen });
    // Uploaded or no longer required.
    if (!settings || isComplete(settings)) return;
    this.changeData({ chosen, fillStep, categories: withDocument(data.categories, chosen, () => ({ pictures, fieldValues })) });
    this.#requestId = requestId;
  }

  /** Phones with little memory end the page while the camera is open, and would do so each time. */
  #reopenPhotographed(): void {
    const { photographed } = this.services;
    const chosen = photographed.read();
    photographed.clear();
    const { data } = this.state;
    if (!chosen || !data) return;
    const document = chosenDocument({ ...data, chosen });
    if (document && !isComplete(document)) this.changeData({ chosen, isPhotoLost: true });
  }

  #discard(): void {
    this.#changeDocument(({ pictures }) => ({ pictures: emptySlots(pictures.length) }));
  }

  get #document(): DocumentTypeSettings | undefined {
    return this.state.data && chosenDocument(this.state.data);
  }

  /** Ignores rejected and expired documents: they have to be uploaded again. */
  async #storedDocuments(): Promise<readonly UserVerifyDocument[]> {
    const { flow, users, documents } = this.services;
    const user = users.user.value;
    // The page is only offered if there is no valid card.
    if (flow === 'payment') return user?.bankCardStatus === 'processing' ? documents.getDocuments() : [];
    return user === undefined || user.statusNumber === 'rejected' ? [] : documents.getDocuments();
  }

  #changeDocument(change: (document: DocumentTypeSettings) => Partial<DocumentTypeSettings>): void {
    const { data } = this.state;
    if (!data?.chosen) return;
    this.#requestId = undefined;
    this.changeData({ categories: withDocument(data.categories, data.chosen, change) });
  }

  #putPicture(index: number, slot: DocumentPictureSlot | undefined): void {
    this.#changeDocument(({ pictures }) => ({ pictures: pictures.map((each, i) => (i === index ? slot : each)) }));
  }

  async #send(key: DocumentKey, document: DocumentTypeSettings): Promise<void> {
    const { analytics, documents, users } = this.services;
    const name = { document_name: document.title.defaultValue };
    if (ofPerson.has(document.id)) {
      analytics.logEvent('kyc_poi_submitted', { ...name, is_also_poa: String(document.enoughForVerification) });
    } else analytics.logEvent('kyc_poa_submitted', name);
    this.#upload = new AbortController();
    this.#requestId ??= randomId();
    const { files } = await documents.uploadDocument(key.categoryId, document, {
      requestId: this.#requestId,
      signal: this.#upload.signal,
      onProgress: (sent) => this.changeData({ sent }),
    });
    // The user may have left the page.
    this.services.unsent.delete(this.services.flow);
    this.changeData({ categories: withStoredFiles(this.state.data?.categories ?? [], { ...key, files }) });
    // The upload was successful, even if the user's new status cannot be loaded.
    users.refresh().catch((error: unknown) => this.log.exception('The user cannot be refreshed', error, this.name));
    this.#goOn();
  }

  #goOn(): void {
    const { data } = this.state;
    if (!data || this.isDisposed) return;
    if (dueCategory(data.categories) !== undefined) {
      this.changeData({ chosen: undefined, fillStep: 'images', sent: undefined });
      return;
    }
    this.services.analytics.logEvent('kyc_verication_completed');
    this.services.navigation.replace(routes.userVerificationSuccess.location(), { isSent: true });
  }
}
