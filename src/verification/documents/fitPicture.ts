import { AppException } from '../../core/failures';

/** The file is there but holds nothing that this browser can show. */
class NoPictureFailure extends AppException {
  override readonly name = 'NoPictureFailure';
  override readonly isExpected = true;
  constructor() {
    const defaultValue = 'This file cannot be read as a picture. Please choose another one.';
    super({ message: { l10NKey: 'verification_doc_not_a_picture', defaultValue } });
  }
}

/** The phone does not hand the file out. */
export class PictureAccessFailure extends AppException {
  override readonly name = 'PictureAccessFailure';
  override readonly isExpected = true;
  constructor() {
    const defaultValue = "Can't get an image. Please check access to Camera/Photos in App Settings - Permissions.";
    super({ message: { l10NKey: 'image_picker_get_image_failed', defaultValue } });
  }
}

/** Drawn upright, and no longer on either side than the broker wants it. A worker does it, so that the page never stands still. */
export function fitPicture(file: Blob): Promise<Blob> {
  const worker = new Worker(new URL('./fitPictureWorker.ts', import.meta.url), { type: 'module' });
  return new Promise<Blob>((resolve, reject) => {
    worker.onmessage = ({ data }: MessageEvent<unknown>) => {
      if (data instanceof Blob) resolve(data);
      else reject(data === 'access' ? new PictureAccessFailure() : new NoPictureFailure());
    };
    worker.onerror = ({ message }) => reject(new AppException({ cause: message }));
    worker.postMessage(file);
  }).finally(() => worker.terminate());
}
