import { toasts } from './toasts';

/** Always answered: with the words given, or with what went wrong. */
export async function copyText(text: string, copied: string): Promise<void> {
  try {
    await navigator.clipboard.writeText(text);
    toasts.show({ text: copied });
  } catch (error) {
    toasts.fail(error);
  }
}
