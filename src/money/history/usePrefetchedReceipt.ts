import { useEffect } from 'react';

/**
 * For payment forms: loads the code of the page that shows the result. If that failed after the payment, an error page would
 * follow a success.
 */
export function usePrefetchedReceipt(): void {
  useEffect(() => {
    import('./TransactionOverviewPage').catch(() => undefined);
  }, []);
}
