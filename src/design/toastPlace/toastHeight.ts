import { BehaviorSubject } from 'rxjs';

/** Height of the content that the toast covers (px); 0 without a toast. */
export const toastHeight = new BehaviorSubject(0);

const margin = 24;

/** Follows the height of a toast until it is gone. */
export function measureToast(toast: HTMLElement): () => void {
  const sizes = new ResizeObserver(() => toastHeight.next(toast.offsetHeight + margin));
  sizes.observe(toast);
  return () => {
    sizes.disconnect();
    toastHeight.next(0);
  };
}
