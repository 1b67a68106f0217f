// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { closeOnBack } from './backButton';

it.each([0, 1000])('one press of the back button closes one layer, also where the page takes %s ms to come back', (wait) => {
  vi.useFakeTimers();
  const arriveAt = (state: object): void => {
    history.replaceState(state, '');
    dispatchEvent(new Event('popstate'));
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
