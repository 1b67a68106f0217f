import { toasts } from './toasts';

/** Always confirms: with the given text, or with the error. */
export async function copyText(text: string, copied: string): Promise<void> {
  try {
    await navigator.clipboard.writeText(text);
    toasts.show({ text: copied, tone: 'success' });
  } catch (error) {
    toasts.fail(error);
  }
}
