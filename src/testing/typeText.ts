import { act } from 'react';

/** Types character by character, as with a keyboard. */
export async function typeText(input: HTMLInputElement, text: string, at = input.value.length, isComposing = false): Promise<void> {
  const write = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set;
  input.setSelectionRange(at, at);
  for (const data of text) {
    await act(async () => {
      const caret = input.selectionStart ?? input.value.length;
      write?.call(input, input.value.slice(0, caret) + data + input.value.slice(caret));
      input.setSelectionRange(caret + 1, caret + 1);
      input.dispatchEvent(new InputEvent('input', { bubbles: true, data, inputType: 'insertText', isComposing }));
    });
  }
}
