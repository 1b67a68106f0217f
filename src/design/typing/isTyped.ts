/** Whether the text changed by typing a single character. Pasted and dropped text has its own separators. */
export const isTyped = (change: Event): boolean => {
  const { inputType = '', data } = change as InputEvent;
  return /^(insertText|insertComposition|delete)/.test(inputType) && (data?.length ?? 0) < 2;
};
