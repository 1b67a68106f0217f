import { act } from 'react';

/** Types character by character, as with a keyboard. */
export async function typeText(input: HTMLInputElement, text: string): Promise<void> {
  const write = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set;
  for (const data of text) {
    await act(async () => {
      write?.call(input, input.value + data);
      input.setSelectionRange(input.value.length, input.value.length);
      input.dispatchEvent(new InputEvent('input', { bubbles: true, data, inputType: 'insertText' }));
    });
  }
}
