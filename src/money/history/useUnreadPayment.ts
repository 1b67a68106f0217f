import { useCallback, useEffect, useRef } from 'react';
import { debounceTime, filter, take } from 'rxjs';
import { isVisible$ } from '../../core/async/wakeUps';
import { useService } from '../../core/services';
import { isPayment } from '../model/payment';
import { Payments } from '../model/payments';

/** Milliseconds in which a result can be read. */
const glance = 1000;

/**
 * For the page that shows the result of a payment, which the form has passed as `extra`: whoever leaves before they can have read it
 * gets a message. Call the returned function when they close the page on purpose.
 */
export function useUnreadPayment(extra: unknown, isReadable: boolean): () => void {
  const payments = useService(Payments);
  const isRead = useRef(false);
  const read = useCallback(() => {
    isRead.current = true;
    if (isPayment(extra)) payments.noteReceipt(extra, 'read');
  }, [extra, payments]);
  useEffect(() => {
    if (!isReadable) return undefined;
    // Not while the user is looking at something else.
    const reading = isVisible$.pipe(debounceTime(glance), filter(Boolean), take(1)).subscribe(read);
    return () => reading.unsubscribe();
  }, [isReadable, read]);
  useEffect(
    () => () => {
      if (isPayment(extra) && !isRead.current) payments.showOutcome({ state: 'accepted', payment: extra });
    },
    [extra, payments],
  );
  return read;
}
