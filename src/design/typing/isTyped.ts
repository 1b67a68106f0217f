/** Whether the text changed by typing. Pasted and dropped text has its own separators. */
export const isTyped = (change: Event): boolean => /^(insertText|insertComposition|delete)/.test((change as InputEvent).inputType ?? '');
