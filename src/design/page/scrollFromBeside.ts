/** In a wide window, the wheel also scrolls the page, or the layer above it, while the mouse is beside its column. */
export function scrollFromBeside(column: Element): () => void {
  const scroll = ({ target, clientX, deltaY, ctrlKey }: WheelEvent): void => {
    const { left, right } = column.getBoundingClientRect();
    if (ctrlKey || (clientX >= left && clientX < right)) return;
    let element = document.elementFromPoint(innerWidth / 2, innerHeight / 2);
    // A layer may be a child of the page that it covers, which stays in place.
    while (
      element &&
      !element.matches('dialog') &&
      !(element.scrollHeight > element.clientHeight && /auto|scroll/.test(getComputedStyle(element).overflowY))
    ) {
      element = element.parentElement;
    }
    // Layers as wide as the window scroll by themselves.
    if (!element?.contains(target as Node)) element?.scrollBy(0, deltaY);
  };
  addEventListener('wheel', scroll, { passive: true });
  return () => removeEventListener('wheel', scroll);
}
