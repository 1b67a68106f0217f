/** Whether the browser returns noise instead of what was drawn, as protection from trackers. Expects an empty canvas. */
export function hidesDrawings(canvas: HTMLCanvasElement | OffscreenCanvas): boolean {
  const context = canvas.getContext('2d');
  // Weaker protection changes colours by a few steps only.
  return context?.getImageData(0, 0, 1, 1).data.some((part) => part > 8) ?? true;
}
