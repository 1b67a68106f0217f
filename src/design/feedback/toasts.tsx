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
  /** Makes the message itself a button, for details. */
  readonly onPress?: (() => unknown) | undefined;
  /** Address of the page to which a message of the broker leads that would say the same. */
  readonly about?: string | undefined;
}

interface ShownToast extends Toast {
  readonly id: number;
  /** When it came, in milliseconds. */
  readonly since: number;
  readonly failure?: AppException;
  /** What was pressed before it went wrong. */
  readonly cause?: Element | undefined;
}

const shown = new BehaviorSubject<ShownToast | undefined>(undefined);
/**
 * As long as it takes to read, and to press what leads somewhere; but what lies beneath is wanted back, soonest by whoever
 * only hears that all went well and goes on.
 */
const timeOnScreen = ({ text, tone, onPress, failure }: ShownToast): number =>
  failure ? 15_000 : Math.min(10_000, (onPress ? 5500 : tone === 'success' ? 2000 : 3500) + text.length * 40);
const shortestSwipe = 30;
/** Enough to see that all went well. */
const glance = 1000;

let lastId = 0;
let lastPressed: Element | undefined;

/**
 * Whoever tries again knows what went wrong the last time, and whoever goes on that all went well: that must not stand over
 * what comes now.
 */
function press({ target }: MouseEvent): void {
  const button = (target instanceof Element && target.closest('button, a')) || undefined;
  if (!button) return;
  const { value } = shown;
  const isRead = value?.tone === 'success' && performance.now() - value.since > glance;
  if (isRead || value?.cause === button) toasts.hide();
  lastPressed = button;
}

/** Short messages over whatever is on screen. A new one takes the place of the one before. */
export const toasts = {
  /** On screen now. */
  current: shown,
  show(toast: Toast): void {
    const { value } = shown;
    // The same message again stays where it is and only lasts longer.
    const id = value && value.text === toast.text && value.tone === toast.tone ? value.id : ++lastId;
    shown.next({ ...toast, id, since: performance.now() });
  },
  /** Says what went wrong; a press leads to everything that is known of it. */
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

/** Stands once in the root of the app. The children lie below the message, over dialogs as well. */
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
    // Over open dialogs as well: the latest popover lies on top.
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
      // Whatever is pressed here goes at once.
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
    // Inside the topmost dialog, as nothing outside it can be pressed.
    dialog ?? document.body,
  );
}
