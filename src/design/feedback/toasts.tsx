import { type ReactNode, useContext, useEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { BehaviorSubject } from 'rxjs';
import { type AppException, mapErrorToFailure } from '../../core/failures';
import { useValue } from '../../core/state/useHolder';
import { useTexts } from '../../l10n/useTexts';
import { IconButton } from '../controls/IconButton';
import { Icon, type IconName } from '../icons/Icon';
import { guardSecondTap } from '../layers/guardSecondTap';
import { openModals } from '../layers/openModals';
import { FailureDetails } from './failureDetails';
import { followBars } from './followBars';
import styles from './toasts.module.css';

interface Toast {
  readonly text: string;
  readonly tone?: 'plain' | 'success' | 'error' | undefined;
  /** Makes the message a button, for details. */
  readonly onPress?: (() => unknown) | undefined;
  /** Page that would show the same as this message. A push message that links to it is not shown as well. */
  readonly about?: string | undefined;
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

let lastId = 0;
let lastPressed: Element | undefined;

/** The next press hides a message that is obsolete: a failure when the user retries, a success when they go on. */
function press({ target }: MouseEvent): void {
  const button = (target instanceof Element && target.closest('button, a')) || undefined;
  if (!button) return;
  const { value } = shown;
  const isRead = value?.tone === 'success' && performance.now() - value.since > glance;
  if (isRead || value?.cause === button) toasts.hide();
  lastPressed = button;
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
  /** Shows a failure. A press opens its details. */
  fail(error: unknown): void {
    const failure = mapErrorToFailure(error);
    if (failure.isOver) return;
    shown.next({ id: ++lastId, since: performance.now(), text: failure.message, tone: 'error', failure, cause: lastPressed });
  },
  hide(): void {
    shown.next(undefined);
  },
};

const icons = { success: 'checkCircle', error: 'alert', plain: undefined } as const satisfies Record<string, IconName | undefined>;

/** Rendered once, in the root of the app. The children appear below the message, also over dialogs. */
export function ToastHost({ children }: { readonly children?: ReactNode }) {
  const toast = useValue(shown);
  const dialog = useValue(openModals).at(-1);
  const openDetails = useContext(FailureDetails);
  const isShown = toast !== undefined || Boolean(children);
  const host = useRef<HTMLDivElement>(null);
  const touchedAt = useRef(0);
  const { t, message } = useTexts();

  useEffect(() => {
    const element = host.current;
    if (!isShown || !element?.showPopover) return;
    // Above open dialogs: the popover opened last is on top.
    element.showPopover();
    const leaveBars = followBars(element, dialog ?? document.body);
    return () => {
      leaveBars();
      element.hidePopover();
    };
  }, [isShown, dialog]);

  useEffect(() => {
    document.addEventListener('click', press, true);
    return () => document.removeEventListener('click', press, true);
  }, []);

  useEffect(() => {
    if (!toast) return;
    const timer = setTimeout(toasts.hide, timeOnScreen(toast));
    return () => clearTimeout(timer);
  }, [toast]);

  const failure = toast?.failure;
  const text = failure ? message(failure.l10n) : toast?.text;
  const onPress = toast?.onPress ?? (failure && openDetails && (() => openDetails(failure)));
  const icon = toast && icons[toast.tone ?? 'plain'];
  return createPortal(
    <div
      ref={host}
      className={styles.host}
      popover="manual"
      role={toast?.tone === 'error' ? 'alert' : 'status'}
      // A press here may close the message at once.
      onClickCapture={guardSecondTap}
    >
      {toast && (
        <div
          key={toast.id}
          className={styles.toast}
          data-tone={toast.tone}
          onTouchStart={({ touches }) => {
            touchedAt.current = touches[0]?.clientY ?? 0;
          }}
          onTouchEnd={({ changedTouches }) => {
            const y = changedTouches[0]?.clientY ?? touchedAt.current;
            if (Math.abs(y - touchedAt.current) > shortestSwipe) toasts.hide();
          }}
        >
          {icon && <Icon name={icon} />}
          {onPress ? (
            <button
              type="button"
              className={styles.text}
              onClick={() => {
                toasts.hide();
                onPress();
              }}
            >
              {text}
            </button>
          ) : (
            <p className={styles.text}>{text}</p>
          )}
          <IconButton icon="close" size={18} label={t('label_close')} onPress={toasts.hide} />
        </div>
      )}
      {children}
    </div>,
    // Inside the topmost dialog, because everything outside is inert.
    dialog ?? document.body,
  );
}
