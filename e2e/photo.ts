import type { Page } from 'playwright-core';

interface Shape {
  readonly width: number;
  readonly height: number;
  /** Taken in portrait mode, which only the file's EXIF data say. */
  readonly isTurned?: boolean;
  readonly name?: string;
}

/** EXIF data that rotate the picture by 90 degrees. */
const turned = Buffer.from('ffe1002245786966000049492a0008000000010012010300010000000600000000000000', 'hex');

/** A picture like one from a phone's camera. */
export async function photo(page: Page, { width, height, isTurned, name = 'photo.jpg' }: Shape = { width: 900, height: 600 }) {
  const text = await page.evaluate(
    async ([width, height]) => {
      const canvas = new OffscreenCanvas(width, height);
      const context = canvas.getContext('2d');
      if (context) {
        context.fillStyle = '#b9c6d8';
        context.fillRect(0, 0, width, height);
        context.fillStyle = '#27304a';
        context.fillRect(width / 10, height / 10, width / 2, height / 10);
      }
      const bytes = new Uint8Array(await (await canvas.convertToBlob({ type: 'image/jpeg' })).arrayBuffer());
      return Array.from(bytes, (byte) => String.fromCharCode(byte)).join('');
    },
    [width, height] as const,
  );
  const jpeg = Buffer.from(text, 'latin1');
  const buffer = isTurned ? Buffer.concat([jpeg.subarray(0, 2), turned, jpeg.subarray(2)]) : jpeg;
  return { name, mimeType: 'image/jpeg', buffer };
}
