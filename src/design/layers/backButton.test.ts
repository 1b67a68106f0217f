// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { allowBack, closeOnBack } from './backButton';

it.each([0, 1000])('one press of the back button closes one layer, also if the page returns after %s ms', (wait) => {
  vi.useFakeTimers();
  const arriveAt = (state: object): void => {
    dispatchEvent(new PopStateEvent('popstate', { state }));
  };
  vi.spyOn(history, 'forward').mockImplementation(() => void setTimeout(() => arriveAt({ __TSR_index: 3 }), wait));
  history.replaceState({ __TSR_index: 3 }, '');
  const closed: string[] = [];
  const open = (name: string): void => {
    const release = closeOnBack(() => {
      closed.push(name);
      release();
    });
  };
  open('list');
  open('message');
  for (const expected of [['message'], ['message', 'list']]) {
    arriveAt({ __TSR_index: 3, isFloor: true });
    vi.advanceTimersByTime(2000);
    expect(closed).toEqual(expected);
  }
  vi.useRealTimers();
});

it('a page that navigates back skips its duplicate history entry', () => {
  vi.useFakeTimers();
  const heard = vi.fn();
  addEventListener('popstate', heard);
  const arriveAt = (state: object): void => {
    dispatchEvent(new PopStateEvent('popstate', { state }));
  };
  const back = vi.spyOn(history, 'back').mockImplementation(() => void setTimeout(() => arriveAt({ __TSR_index: 2 })));
  history.replaceState({ __TSR_index: 3 }, '');
  const close = vi.fn();
  const release = closeOnBack(close);
  allowBack();
  arriveAt({ __TSR_index: 3, isFloor: true });
  vi.runAllTimers();
  expect([back.mock.calls.length, heard.mock.calls.length, close.mock.calls.length]).toEqual([1, 1, 0]);
  release();
  removeEventListener('popstate', heard);
  vi.useRealTimers();
});

it('a layer whose closing leads back from its page takes one step', () => {
  vi.useFakeTimers();
  const left = vi.fn();
  addEventListener('popstate', left);
  const arriveAt = (state: object): void => void setTimeout(() => dispatchEvent(new PopStateEvent('popstate', { state })));
  const forward = vi.spyOn(history, 'forward').mockImplementation(() => arriveAt({ __TSR_index: 3 }));
  vi.spyOn(history, 'back').mockImplementation(() => arriveAt({ __TSR_index: 2 }));
  history.replaceState({ __TSR_index: 3 }, '');
  const release = closeOnBack(() => {
    allowBack();
    history.back();
  });
  forward.mockClear();
  history.back();
  vi.runAllTimers();
  expect([forward.mock.calls.length, left.mock.calls.length]).toEqual([1, 1]);
  release();
  removeEventListener('popstate', left);
  vi.useRealTimers();
});

it('the back button, pressed before an opened page appears, returns to the page below and closes nothing there', () => {
  const heard = vi.fn();
  addEventListener('popstate', heard);
  const forward = vi.spyOn(history, 'forward').mockClear();
  history.replaceState({ __TSR_index: 3 }, '');
  const close = vi.fn();
  const release = closeOnBack(close);
  dispatchEvent(new PopStateEvent('popstate', { state: { __TSR_index: 3 } }));
  expect([heard.mock.calls.length, forward.mock.calls.length, close.mock.calls.length]).toEqual([1, 0, 0]);
  release();
  removeEventListener('popstate', heard);
});
