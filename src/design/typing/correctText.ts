/**
 * For a controlled input that shows another text than was typed, because it refuses or converts a character. Leaves the caret in its
 * place: React would move it to the end.
 */
export function correctText(input: HTMLInputElement, text: string): void {
  if (input.value === text) return;
  const caret = Math.max(0, text.length - (input.value.length - (input.selectionEnd ?? input.value.length)));
  input.value = text;
  input.setSelectionRange(caret, caret);
}
