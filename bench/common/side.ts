/** Which of a bench's pages this is: the app's, a bare one at the same pace, or a bare one that writes in every frame. */
export const side = new URLSearchParams(location.search).get('side');

export function rootElement(): HTMLElement {
  const root = document.getElementById('root');
  if (!root) throw new Error('The page has no root');
  return root;
}
