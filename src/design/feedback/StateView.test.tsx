// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, vi } from 'vitest';
import { AppException } from '../../core/failures';
import { CustomState } from '../../core/state/customState';
import { StateView } from './StateView';
import { toasts } from './toasts';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
vi.mock('../../l10n/useTexts', () => ({ useTexts: () => ({ t: (key: string) => key, message: () => '' }) }));

it('hides the message of a failed reload when a later one succeeds, and no other message', () => {
  const root = createRoot(document.createElement('div'));
  const show = (state: CustomState<string>) => act(() => root.render(<StateView state={state}>{(data) => data}</StateView>));
  const loaded = CustomState.initial({ data: 'figures' });
  const failed = loaded.copyWith({ error: new AppException() });
  show(failed);
  expect(toasts.current.value).toBeDefined();
  show(failed.copyWith({ isLoading: true }));
  expect(toasts.current.value).toBeDefined();
  show(loaded.copyWith());
  expect(toasts.current.value).toBeUndefined();
  toasts.fail(new AppException());
  show(loaded.copyWith());
  expect(toasts.current.value).toBeDefined();
});

it('keeps a failure on screen while the data are loaded again, but not that of an earlier visit', () => {
  const page = document.createElement('div');
  const root = createRoot(page);
  const show = (state: CustomState<string>) => {
    const view = (
      <StateView state={state} loading="loading">
        {(data) => data}
      </StateView>
    );
    act(() => root.render(view));
    return page.textContent;
  };
  const failed = CustomState.initial<string>({ error: new AppException() });
  show(failed);
  expect(show(failed.copyWith({ isLoading: true }))).toContain('loading');
  expect(show(failed.copyWith({ isLoading: true, error: new AppException() }))).toContain('error_text');
});
