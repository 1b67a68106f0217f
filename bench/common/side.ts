/** Which page of the bench this is: the app's, a bare one with the app's update rate, or a bare one that updates in every frame. */
export const side = new URLSearchParams(location.search).get('side');

export function rootElement(): HTMLElement {
  const root = document.getElementById('root');
  if (!root) throw new Error('The page has no root');
  return root;
}
