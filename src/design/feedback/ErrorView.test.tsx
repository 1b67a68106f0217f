// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, expect, it, vi } from 'vitest';
import { CallFailure } from '../../backend/http/callFailure';
import { HttpsException } from '../../backend/http/failures';
import { brokerReturns } from '../../core/async/wakeUps';
import { ErrorView } from './ErrorView';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
vi.mock('../../l10n/useTexts', () => ({ useTexts: () => ({ t: (key: string) => key, message: () => '' }) }));

afterEach(() => void vi.useRealTimers());

it.each([
  ['only when the network returns', new HttpsException({ status: 500 }), 1],
  [
    'also after longer and longer pauses if the failure may pass',
    new HttpsException({ status: 503, cause: new CallFailure('timeout') }),
    3,
  ],
])('retries by itself %s', async (_, failure, times) => {
  vi.useFakeTimers();
  vi.spyOn(Math, 'random').mockReturnValue(0);
  const retry = vi.fn();
  const root = createRoot(document.createElement('div'));
  act(() => root.render(<ErrorView failure={failure} onRetry={retry} />));
  expect(retry).not.toHaveBeenCalled();
  await act(async () => brokerReturns.next());
  await act(() => vi.advanceTimersByTimeAsync(30_000));
  act(() => root.unmount());
  brokerReturns.next();
  await vi.advanceTimersByTimeAsync(20_000);
  expect(retry).toHaveBeenCalledTimes(times);
});
