// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, vi } from 'vitest';
import { CallFailure } from '../../backend/http/callFailure';
import { HttpsException } from '../../backend/http/failures';
import { useLoadedPicture } from './useLoadedPicture';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

const load = vi.fn(async () => new Blob());
const seen: string[] = [];

function Picture() {
  const [{ status }] = useLoadedPicture(load);
  if (seen.at(-1) !== status) seen.push(status);
  return null;
}

it('loads a picture when its service is back, and leaves the failure on screen until then', async () => {
  vi.useFakeTimers();
  vi.spyOn(Math, 'random').mockReturnValue(0);
  HTMLImageElement.prototype.decode = async () => undefined;
  const outage = new HttpsException({ status: 503, cause: new CallFailure('timeout') });
  load.mockRejectedValueOnce(outage);
  const root = createRoot(document.createElement('div'));
  await act(async () => root.render(<Picture />));
  expect(seen).toEqual(['loading', 'error']);
  await act(() => vi.advanceTimersByTimeAsync(10_000));
  expect(seen).toEqual(['loading', 'error', 'data']);
  act(() => root.unmount());
  vi.useRealTimers();
});
