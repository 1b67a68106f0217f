/** Whether a change was made sign by sign. What comes as a whole, pasted or dropped, brings marks and groups of its own. */
export const isTyped = (change: Event): boolean => /^(insertText|insertComposition|delete)/.test((change as InputEvent).inputType ?? '');
