import { fetchCode } from '../../core/async/fetchCode';
import { AppException } from '../../core/failures';

/** The file contains no picture that this browser can display. */
class NoPictureFailure extends AppException {
  override readonly name = 'NoPictureFailure';
  override readonly isExpected = true;
  constructor() {
    const defaultValue = 'This file cannot be read as a picture. Please choose another one.';
    super({ message: { l10NKey: 'verification_doc_not_a_picture', defaultValue } });
  }
}

/** The phone denies access to the file. */
export class PictureAccessFailure extends AppException {
  override readonly name = 'PictureAccessFailure';
  override readonly isExpected = true;
  constructor() {
    const defaultValue = "Can't get an image. Please check access to Camera/Photos in App Settings - Permissions.";
    super({ message: { l10NKey: 'image_picker_get_image_failed', defaultValue } });
  }
}

/** Rotates a picture upright and scales it to the broker's limit. Runs in a worker, so that the page stays responsive. */
export function fitPicture(file: Blob): Promise<Blob> {
  const worker = new Worker(new URL('./fitPictureWorker.ts', import.meta.url), { type: 'module' });
  return new Promise<Blob>((resolve, reject) => {
    worker.onmessage = ({ data }: MessageEvent<unknown>) => {
      if (data instanceof Blob) resolve(data);
      else reject(data === 'access' ? new PictureAccessFailure() : new NoPictureFailure());
    };
    worker.onerror = ({ message }) => {
      if (message) reject(new AppException({ cause: message }));
      else fetchCode(() => Promise.reject(new Error('The worker cannot be loaded'))).catch(reject);
    };
    worker.postMessage(file);
  }).finally(() => worker.terminate());
}
