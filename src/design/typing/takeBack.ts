/** Restores the text of an input that refuses what was typed, and leaves the caret in its place: React would move it to the end. */
export function takeBack(input: HTMLInputElement, text: string): void {
  const caret = Math.max(0, text.length - (input.value.length - (input.selectionEnd ?? input.value.length)));
  input.value = text;
  input.setSelectionRange(caret, caret);
}
