/** In a wide window, the wheel also scrolls the page while the mouse is beside its column. */
export function scrollFromBeside(column: Element): () => void {
  const scroll = ({ target, deltaY, ctrlKey }: WheelEvent): void => {
    if (ctrlKey || column.contains(target as Node)) return;
    let element = document.elementFromPoint(innerWidth / 2, innerHeight / 2);
    while (element && !(element.scrollHeight > element.clientHeight && /auto|scroll/.test(getComputedStyle(element).overflowY))) {
      element = element.parentElement;
    }
    element?.scrollBy(0, deltaY);
  };
  addEventListener('wheel', scroll, { passive: true });
  return () => removeEventListener('wheel', scroll);
}
