/** Whether the text changed by typing. Pasted, dropped and suggested numbers have their own separators. */
export const isTyped = (change: Event): boolean => {
  const { inputType = '', data } = change as InputEvent;
  return /^(insert(From)?Composition|delete)/.test(inputType) || (inputType === 'insertText' && /^(.?|\p{Nd}+)$/u.test(data ?? ''));
};
