// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, vi } from 'vitest';
import { RequestCanceledException } from '../../backend/http/failures';
import { AppException } from '../../core/failures';
import { addModal } from '../openModals';
import { ToastHost, toasts } from './toasts';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
vi.mock('../../l10n/useTexts', () => ({ useTexts: () => ({ t: (key: string) => key, message: () => 'It went wrong' }) }));

let now = 0;
vi.spyOn(performance, 'now').mockImplementation(() => now);

it('opens its details also when the user has read it first', () => {
  const open = vi.fn();
  act(() => createRoot(document.createElement('div')).render(<ToastHost />));
  act(() => toasts.show({ text: 'Bought', tone: 'success', onPress: open }));
  now += 1500;
  act(() => document.querySelector<HTMLElement>('[data-toast] button')?.click());
  expect(open).toHaveBeenCalledOnce();
});

it('a success message disappears when the user continues', () => {
  const next = document.body.appendChild(document.createElement('a'));
  act(() => createRoot(document.createElement('div')).render(<ToastHost />));
  const isTold = (): boolean => document.body.textContent?.includes('Bought') ?? false;
  act(() => toasts.show({ text: 'Bought', tone: 'success' }));
  act(() => next.click());
  expect(isTold()).toBe(true);
  now += 1500;
  act(() => next.click());
  expect(isTold()).toBe(false);
});

it('failures of a signed-out user are not shown', () => {
  toasts.hide();
  toasts.fail(new RequestCanceledException());
  expect(toasts.current.value).toBeUndefined();
});

it.each([false, true])('a failure message disappears when the action is retried, also about an uncertain outcome: %s', (isOutcome) => {
  const [send, other] = [document.createElement('button'), document.createElement('button')];
  document.body.append(send, other);
  act(() => createRoot(document.createElement('div')).render(<ToastHost />));
  const isTold = (): boolean => document.body.textContent?.includes('It went wrong') ?? false;
  act(() => send.click());
  act(() => toasts.fail(Object.assign(new AppException(), { isOutcome })));
  act(() => other.click());
  expect(isTold()).toBe(true);
  act(() => send.click());
  expect(isTold()).toBe(false);

  const list = document.createElement('div');
  toasts.retry(list);
  toasts.fail(new AppException());
  toasts.retry(other);
  expect(toasts.current.value).toBeDefined();
  toasts.retry(list);
  expect(toasts.current.value).toBeUndefined();
});

it.each([
  ['goes when the user opens another page', true, false, 100, false],
  ['goes when the user steps back', false, true, 5000, false],
  ['stays on the page that opens by itself', false, false, 100, true],
  ['stays when the page that it is about closes by itself', false, true, 100, true],
])('a toast %s', (_, isPressed, isBack, time, isShown) => {
  const link = document.body.appendChild(document.createElement('a'));
  act(() => createRoot(document.createElement('div')).render(<ToastHost />));
  act(() => toasts.fail(new AppException()));
  now += time;
  if (isPressed) act(() => link.click());
  act(() => toasts.leavePage(isBack));
  expect(toasts.current.value !== undefined).toBe(isShown);
});

it('what has become of an earlier request stays on screen while pages change, but covers no sheet that is opened later', () => {
  const link = document.body.appendChild(document.createElement('a'));
  act(() => createRoot(document.createElement('div')).render(<ToastHost />));
  act(() => toasts.show({ text: 'Withdrawal: accepted', tone: 'success', isOutcome: true }));
  for (const time of [100, 1500]) {
    now += time;
    act(() => link.click());
    act(() => toasts.leavePage(false));
  }
  expect(toasts.current.value?.text).toBe('Withdrawal: accepted');
  act(() => addModal(document.body.appendChild(document.createElement('dialog')))());
  expect(toasts.current.value).toBeUndefined();
});

it('a failure ends with its sheet, a success only when another sheet opens', () => {
  const [cancel, next] = [document.createElement('button'), document.createElement('button')];
  document.body.append(cancel, next);
  act(() => createRoot(document.createElement('div')).render(<ToastHost />));
  const openSheet = () => addModal(document.body.appendChild(document.createElement('dialog')));
  const tell = { failure: () => toasts.fail(new AppException()), success: () => toasts.show({ text: 'Bought', tone: 'success' }) };
  const isShownAfter = (toast: keyof typeof tell, closeBy: 'user' | 'app') => {
    const close = openSheet();
    tell[toast]();
    now += 100;
    if (closeBy === 'user') cancel.click();
    close();
    const isOnPage = toasts.current.value !== undefined;
    next.click();
    openSheet()();
    return [isOnPage, toasts.current.value !== undefined];
  };
  act(() => {
    expect(isShownAfter('failure', 'user')).toEqual([false, false]);
    expect(isShownAfter('failure', 'app')).toEqual([true, false]);
    expect(isShownAfter('success', 'app')).toEqual([true, false]);
  });
});
