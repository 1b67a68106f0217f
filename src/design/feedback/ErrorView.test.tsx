// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { Subject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { ErrorView } from './ErrorView';
import { NetworkReturns } from './networkReturns';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
vi.mock('../../l10n/useTexts', () => ({ useTexts: () => ({ t: (key: string) => key, message: () => '' }) }));

it('retries by itself when the network returns', () => {
  const returns = new Subject<void>();
  const retry = vi.fn();
  const root = createRoot(document.createElement('div'));
  act(() =>
    root.render(
      <NetworkReturns value={returns}>
        <ErrorView onRetry={retry} />
      </NetworkReturns>,
    ),
  );
  expect(retry).not.toHaveBeenCalled();
  act(() => returns.next());
  act(() => root.unmount());
  act(() => returns.next());
  expect(retry).toHaveBeenCalledOnce();
});
