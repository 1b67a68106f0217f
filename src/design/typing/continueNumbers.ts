function moveCaret({ target }: MouseEvent): void {
  if (!(target instanceof HTMLInputElement) || target.selectionEnd !== 0) return;
  if (getComputedStyle(target).direction === target.closest<HTMLElement>('[dir]')?.dir) return;
  target.setSelectionRange(target.value.length, target.value.length);
}

/** In Arabic, the empty room beside a number is in front of it: after a press there, a 5 typed behind "60" would make it "560". */
export function continueNumbers(): () => void {
  document.addEventListener('click', moveCaret);
  return () => document.removeEventListener('click', moveCaret);
}
