// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest';
import { guardCancel, guardSecondStep, guardSecondTap } from './guardSecondTap';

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
  ['on the control that was touched', 'touch', '#buy b', '#buy', 1, true],
  ['on another one, which has moved under the finger', 'touch', '#buy', '#sell', 1, false],
  ['on a control that has appeared under the finger', 'touch', 'p', '#sell', 1, false],
  ['on the field of a touched label', 'touch', 'label', 'input', 1, true],
  ['of a screen reader or the keyboard after a touch', 'touch', '#buy', '#sell', 0, true],
  ['of a mouse', 'mouse', '#buy', '#sell', 1, true],
])('a click %s', (_, pointerType, pressed, clicked, detail, counts) => {
  const onClick = vi.fn();
  vi.spyOn(document, 'elementFromPoint').mockReturnValue(at('p'));
  at(clicked).addEventListener('click', onClick, { once: true });
  at(pressed).dispatchEvent(new PointerEvent('pointerdown', { pointerType, isPrimary: true, bubbles: true, clientX: x }));
  at(clicked).dispatchEvent(new MouseEvent('click', { detail, bubbles: true, clientX: x }));
  expect(onClick).toHaveBeenCalledTimes(counts ? 1 : 0);
});

it.each([
  ['opens or closes a layer', guardSecondTap, '#buy', '#sell', false],
  ['leads back', guardSecondStep, '#back', '#sell', false],
  ['leads back to one with a further step', guardSecondStep, '#back', '#further', true],
])('a double tap on what %s', (_, change, first, second, counts) => {
  touch(first);
  // The page changes before the finger is lifted.
  change();
  expect(click(first), 'first tap').toBe(true);
  touch(second, x + 5);
  expect(click(second, x + 5), 'second tap').toBe(counts);
  touch('#sell', x + 50);
  expect(click('#sell', x + 50), 'tap elsewhere').toBe(true);
});

it.each([
  ['a pause', [250, 250, 450], [false, false, true]],
  ['0.6 seconds in all', [250, 250, 250, 250], [false, false, true, true]],
])('a quick row of taps reaches what has appeared only after %s', (_, pauses, expected) => {
  vi.useFakeTimers();
  touch('#buy');
  guardSecondTap();
  const counts = pauses.map((pause) => {
    vi.advanceTimersByTime(pause);
    touch('#sell');
    return click('#sell');
  });
  expect(counts).toEqual(expected);
  vi.useRealTimers();
});

it.each([
  ['"Cancel"', guardCancel, [false, true]],
  // Two steps back, or a choice followed by what lies below it.
  ['any other button', guardSecondTap, [true, true]],
])('after a layer was closed by %s, the next tap there counts', (_, change, expected) => {
  vi.useFakeTimers();
  const counts = [900, 1050].map((pause) => {
    x += 100;
    touch('#sell');
    change();
    guardSecondTap();
    vi.advanceTimersByTime(pause);
    touch('#buy');
    return click('#buy');
  });
  expect(counts).toEqual(expected);
  vi.useRealTimers();
});

it('a reaction to what has appeared counts', () => {
  vi.useFakeTimers();
  touch('#buy');
  guardSecondTap();
  vi.advanceTimersByTime(330);
  touch('#buy');
  expect(click('#buy'), 'reaction to what has appeared').toBe(true);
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
