import { useCallback, useEffect, useRef } from 'react';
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
    const timer = setTimeout(read, glance);
    return () => clearTimeout(timer);
  }, [isReadable, read]);
  useEffect(
    () => () => {
      if (isPayment(extra) && !isRead.current) payments.tell({ state: 'accepted', payment: extra });
    },
    [extra, payments],
  );
  return read;
}
