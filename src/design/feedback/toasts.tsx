import { type TouchEvent, useContext, useEffect, useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { BehaviorSubject, pairwise } from 'rxjs';
import { type AppException, mapErrorToFailure } from '../../core/failures';
import { useValue } from '../../core/state/useHolder';
import { useTexts } from '../../l10n/useTexts';
import { IconButton } from '../controls/IconButton';
import { Icon, type IconName } from '../icons/Icon';
import { guardNew, guardSecondTap } from '../layers/guardSecondTap';
import { openModals } from '../openModals';
import { Announcement } from '../text/Announcement';
import { measureToast } from '../toastPlace/toastHeight';
import { toastPlaces, topToastPlace } from '../toastPlace/toastPlaces';
import { FailureDetails } from './failureDetails';
import styles from './toasts.module.css';
import { useReadingTime } from './useReadingTime';
import { useRecovery } from './useRecovery';

interface Toast {
  readonly text: string;
  readonly tone?: 'plain' | 'success' | 'error' | undefined;
  /** Makes the message a button, for details. */
  readonly onPress?: (() => unknown) | undefined;
  /** Page that would show the same as this message. A push message that links to it is not shown as well. */
  readonly about?: string | undefined;
  /** What has become of an earlier request. The user may read it nowhere else, so it stays for its full time, whatever page opens. */
  readonly isOutcome?: boolean;
}

interface ShownToast extends Toast {
  readonly id: number;
  /** Timestamp in milliseconds. */
  readonly since: number;
  readonly failure?: AppException;
  /** The control that was pressed before the failure. */
  readonly cause?: Element | undefined;
}

const shown = new BehaviorSubject<ShownToast | undefined>(undefined);
/** Long enough to read and press it. Success messages go first: they cover controls that the user wants next. */
const timeOnScreen = ({ text, tone, onPress, failure }: ShownToast): number =>
  failure ? 15_000 : Math.min(10_000, (onPress ? 5500 : tone === 'success' ? 2000 : 3500) + text.length * 40);
const shortestSwipe = 30;
/** Enough to notice a success. */
const glance = 1000;
const isNoticed = ({ tone, since }: ShownToast): boolean => tone === 'success' && performance.now() - since > glance;

let lastId = 0;
let lastPress: { readonly button: Element; readonly at: number } | undefined;

/** The next press hides a message that is obsolete: a failure when the user retries, a success when they go on. */
function press({ target }: MouseEvent): void {
  const button = (target instanceof Element && target.closest('button, a')) || undefined;
  // The toast handles its own buttons: hidden too early, it would miss the press.
  if (!button || button.closest('[data-toast]')) return;
  const { value } = shown;
  if (value && ((isNoticed(value) && !value.isOutcome) || value.cause === button)) toasts.hide();
  lastPress = { button, at: performance.now() };
}

/** Short messages over any content. A new one replaces the previous one. */
export const toasts = {
  current: shown,
  show(toast: Toast): void {
    const { value } = shown;
    // An equal message keeps its place and only stays longer.
    const id = value && value.text === toast.text && value.tone === toast.tone ? value.id : ++lastId;
    shown.next({ ...toast, id, since: performance.now() });
  },
  /** Shows a failure. A press opens its details. Returns it for `settle`. */
  fail(error: unknown): AppException {
    const failure = mapErrorToFailure(error);
    if (failure.isOver) return failure;
    const { message: text, isOutcome } = failure;
    shown.next({ id: ++lastId, since: performance.now(), text, tone: 'error', isOutcome, failure, cause: lastPress?.button });
    return failure;
  },
  hide(): void {
    shown.next(undefined);
  },
  /** Called when the user repeats something without pressing a button. Hides its last failure. */
  retry(cause: Element): void {
    if (shown.value?.cause === cause) toasts.hide();
    lastPress = { button: cause, at: performance.now() };
  },
  /** Hides the message of this failure, because it is obsolete. */
  settle(failure: unknown): void {
    if (failure !== undefined && shown.value?.failure === failure) toasts.hide();
  },
  /** Called when the address changes. Hides the toast if the user has navigated, and keeps it if its own action did. */
  leavePage(isBack: boolean): void {
    const { value } = shown;
    if (!value || value.isOutcome) return;
    const isLeft = (lastPress?.at ?? 0) > value.since || (isBack && performance.now() - value.since > glance);
    if (isLeft) toasts.hide();
  },
  /** Called when a layer opens or closes. A failure is about the layer in which it is shown; a success stays in view when that closes. */
  changeLayer(isOpening: boolean): void {
    const { value } = shown;
    // On a sheet it would cover fields.
    if (isOpening && value?.isOutcome && isNoticed(value)) toasts.hide();
    else if (isOpening || value?.tone !== 'success') toasts.leavePage(!isOpening);
  },
};

const icons = { success: 'checkCircle', error: 'alert', plain: undefined } as const satisfies Record<string, IconName | undefined>;

/** Rendered once, in the root of the app. Shows the toast in the topmost page or sheet. */
export function ToastHost() {
  const toast = useValue(shown);
  const dialog = useValue(openModals).at(-1);
  const place = topToastPlace(useValue(toastPlaces), dialog);
  const { locale } = useTexts();

  useEffect(() => {
    document.addEventListener('click', press, true);
    return () => document.removeEventListener('click', press, true);
  }, []);

  useEffect(() => {
    const layers = openModals.pipe(pairwise()).subscribe(([before, now]) => toasts.changeLayer(now.length > before.length));
    return () => layers.unsubscribe();
  }, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a language change that has failed may be applied later
  useEffect(() => toasts.hide, [locale]);

  useRecovery(toast?.failure?.isTransient === true, toasts.hide);

  return toast && createPortal(<ToastView key={toast.id} toast={toast} />, place ?? dialog ?? document.body);
}

function ToastView({ toast }: { readonly toast: ShownToast }) {
  const openDetails = useContext(FailureDetails);
  const touchedAt = useRef(0);
  const { t, message } = useTexts();
  const { failure, tone = 'plain' } = toast;
  const onPress = toast.onPress ?? (failure && openDetails && (() => openDetails(failure)));
  // The error page shows the other paragraphs.
  const text = failure ? message(failure.l10n).split('\n\n')[0] : toast.text;
  const [first, ...others] = (text ?? '').split('\n');
  const lines = (
    <>
      <span>{first}</span>
      {others.length > 0 && (
        <>
          {'\n'}
          <span className={styles.more}>{others.join('\n')}</span>
        </>
      )}
    </>
  );
  const icon = icons[tone];
  const view = useRef<HTMLDivElement>(null);
  useReadingTime(toast, timeOnScreen(toast), view, toasts.hide);
  useLayoutEffect(() => {
    guardNew(view.current);
    return view.current ? measureToast(view.current) : undefined;
  }, []);
  return (
    <div
      ref={view}
      className={styles.toast}
      data-tone={tone}
      data-toast
      data-own-gestures
      // A press closes the toast, and a second tap would hit what was below it.
      onClickCapture={guardSecondTap}
      onTouchStart={({ target, touches }: TouchEvent) => {
        // A finger on a long text scrolls it back first.
        const isScrolled = target instanceof Element && (target.closest(`.${styles.text}`)?.scrollTop ?? 0) > 0;
        touchedAt.current = isScrolled ? Infinity : (touches[0]?.clientY ?? 0);
      }}
      onTouchEnd={({ changedTouches }: TouchEvent) => {
        if ((changedTouches[0]?.clientY ?? 0) - touchedAt.current > shortestSwipe) toasts.hide();
      }}
    >
      <Announcement message={toast} role={tone === 'error' ? 'alert' : 'status'}>
        {text ?? ''}
      </Announcement>
      {icon && <Icon name={icon} />}
      {onPress ? (
        <button
          // It takes presses of its own.
          ref={guardNew}
          type="button"
          className={styles.text}
          onClick={() => {
            toasts.hide();
            onPress();
          }}
        >
          {lines} <small>{t('transaction_full_message_tap_for_details')}</small>
        </button>
      ) : (
        <p className={styles.text}>{lines}</p>
      )}
      {tone !== 'success' && <IconButton icon="close" size={18} label={t('label_close')} onPress={toasts.hide} />}
    </div>
  );
}
