// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest';
import { guardSecondTap } from './guardSecondTap';

document.body.innerHTML =
  '<p>Text</p><button id="buy"><b>Buy</b></button><button id="sell"></button><label>On<input type="checkbox"></label>' +
  '<button id="back" aria-label="Back"></button><button id="further" aria-label="Back"></button><textarea></textarea>';

/** Each test presses another place. */
let x = 0;
beforeEach(() => {
  x += 100;
});

const at = (selector: string) => document.querySelector(selector) ?? expect.fail(selector);
const touch = (selector: string, clientX = x) =>
  at(selector).dispatchEvent(new PointerEvent('pointerdown', { pointerType: 'touch', isPrimary: true, bubbles: true, clientX }));
const click = (selector: string, clientX = x) =>
  at(selector).dispatchEvent(new MouseEvent('click', { detail: 1, bubbles: true, cancelable: true, clientX }));

it.each([
  ['on the control that was touched', '#buy b', '#buy', 1, true],
  ['on another one, which has moved under the finger', '#buy', '#sell', 1, false],
  ['on a control that has appeared under the finger', 'p', '#sell', 1, false],
  ['on a control that was still disabled when it was touched', '#buy', '#buy', 1, false, true],
  ['on the field of a touched label', 'label', 'input', 1, true],
  ['of a screen reader or the keyboard after a touch', '#buy', '#sell', 0, true],
])('a click %s', (_, pressed, clicked, detail, counts, isDisabled = false) => {
  const onClick = vi.fn();
  vi.spyOn(document, 'elementFromPoint').mockReturnValue(at('p'));
  at(clicked).addEventListener('click', onClick, { once: true });
  at(pressed).toggleAttribute('disabled', isDisabled);
  touch(pressed);
  at(pressed).removeAttribute('disabled');
  at(clicked).dispatchEvent(new MouseEvent('click', { detail, bubbles: true, clientX: x }));
  expect(onClick).toHaveBeenCalledTimes(counts ? 1 : 0);
});

it.each([
  ['what changes the page', '#buy', '#sell', false],
  ['a step back', '#back', '#sell', false],
  ['a step back with a further one below it', '#back', '#further', true],
])('a double tap on %s', (_, first, second, counts) => {
  touch(first);
  // The page changes before the finger is lifted.
  guardSecondTap();
  expect(click(first), 'first tap').toBe(true);
  touch(second, x + 5);
  expect(click(second, x + 5), 'second tap').toBe(counts);
  touch('#sell', x + 50);
  expect(click('#sell', x + 50), 'tap elsewhere').toBe(true);
});

it.each([
  ['a reaction counts', [330], [true]],
  ['a row of quick taps counts only after a pause', [250, 250, 250, 450], [false, false, false, true]],
])('on what has appeared, %s', (_, pauses, expected) => {
  vi.useFakeTimers();
  touch('#buy');
  guardSecondTap();
  const counts = pauses.map((pause) => {
    vi.advanceTimersByTime(pause);
    touch('#buy');
    return click('#buy');
  });
  expect(counts).toEqual(expected);
  vi.useRealTimers();
});

it.each([
  ['#buy', true],
  ['textarea', false],
])('the repetition of a held Enter in %s is no press: %s', (selector, isSkipped) => {
  const isAllowed = at(selector).dispatchEvent(
    new KeyboardEvent('keydown', { key: 'Enter', repeat: true, bubbles: true, cancelable: true }),
  );
  expect(isAllowed).toBe(!isSkipped);
});
