import { hidesDrawings } from '../../core/hidesDrawings';

const longest = 2500;

async function draw(content: Blob): Promise<Blob> {
  const picture = await createImageBitmap(content, { imageOrientation: 'from-image' });
  const scale = Math.min(1, longest / Math.max(picture.width, picture.height));
  const canvas = new OffscreenCanvas(Math.max(1, Math.round(picture.width * scale)), Math.max(1, Math.round(picture.height * scale)));
  const context = canvas.getContext('2d', { alpha: false });
  if (!context) throw new Error('Nothing to draw on');
  // Transparent areas would become black in a JPEG.
  context.fillStyle = '#fff';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.imageSmoothingQuality = 'high';
  context.drawImage(picture, 0, 0, canvas.width, canvas.height);
  picture.close();
  return hidesDrawings(new OffscreenCanvas(1, 1)) ? content : canvas.convertToBlob({ type: 'image/jpeg', quality: 0.85 });
}

/** Returns the picture, or what is wrong: `access` denied, or no readable `content`. */
async function answer(file: Blob): Promise<Blob | 'access' | 'content'> {
  const content = await file.arrayBuffer().catch(() => undefined);
  return content ? draw(new Blob([content], { type: file.type })).catch(() => 'content' as const) : 'access';
}

addEventListener('message', ({ data }: MessageEvent<Blob>) => void answer(data).then((result) => postMessage(result)));
