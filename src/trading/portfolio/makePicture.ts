import { toBlob } from 'html-to-image';
import { loadedFonts } from './loadedFonts';

/** The element as a picture, three pixels for each of its own, whatever screen it stands on. */
export async function makePicture(element: HTMLElement): Promise<Blob> {
  await Promise.all([...element.querySelectorAll('img')].map((image) => image.decode().catch(() => undefined)));
  const options = {
    pixelRatio: 3,
    // On the page it may be drawn smaller.
    style: { transform: 'none' },
    fontEmbedCSS: await loadedFonts(),
    filter: (node: HTMLElement) => node.dataset?.picture !== 'without',
  };
  // Safari draws pictures within a picture only once it has seen them.
  if ('GestureEvent' in window) await toBlob(element, options);
  const picture = await toBlob(element, options);
  if (!picture) throw new Error('The picture is empty');
  return picture;
}
