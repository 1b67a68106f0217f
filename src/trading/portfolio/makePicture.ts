import { toBlob } from 'html-to-image';
import { hidesDrawings } from '../../core/hidesDrawings';
import { loadedFonts } from './loadedFonts';

/** Renders an element as a picture with three device pixels per CSS pixel. */
export async function makePicture(element: HTMLElement): Promise<Blob> {
  if (hidesDrawings(document.createElement('canvas'))) throw new Error('The browser returns no drawings');
  await Promise.all([...element.querySelectorAll('img')].map((image) => image.decode().catch(() => undefined)));
  const options = {
    pixelRatio: 3,
    // On the page it may be scaled.
    style: { transform: 'none' },
    fontEmbedCSS: await loadedFonts(),
    filter: (node: HTMLElement) => node.dataset?.picture !== 'without',
  };
  // Safari only draws embedded images on the second attempt.
  if ('GestureEvent' in window) await toBlob(element, options);
  const picture = await toBlob(element, options);
  if (!picture) throw new Error('The picture is empty');
  return picture;
}
