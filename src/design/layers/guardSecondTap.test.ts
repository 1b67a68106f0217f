// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import './guardSecondTap';

document.body.innerHTML =
  '<p>Text</p><button id="buy"><b>Buy</b></button><button id="sell"></button><label>On<input type="checkbox"></label>';

it.each([
  ['on the control that was touched', 'touch', '#buy b', '#buy', 1, true],
  ['on another one, which has moved under the finger', 'touch', '#buy', '#sell', 1, false],
  ['on a control that has appeared under the finger', 'touch', 'p', '#sell', 1, false],
  ['on the field of a touched label', 'touch', 'label', 'input', 1, true],
  ['of a screen reader or the keyboard after a touch', 'touch', '#buy', '#sell', 0, true],
  ['of a mouse', 'mouse', '#buy', '#sell', 1, true],
])('a click %s', (_, pointerType, pressed, clicked, detail, counts) => {
  const onClick = vi.fn();
  const at = (selector: string) => document.querySelector(selector) ?? expect.fail(selector);
  vi.spyOn(document, 'elementFromPoint').mockReturnValue(at('p'));
  at(clicked).addEventListener('click', onClick, { once: true });
  at(pressed).dispatchEvent(new PointerEvent('pointerdown', { pointerType, isPrimary: true, bubbles: true }));
  at(clicked).dispatchEvent(new MouseEvent('click', { detail, bubbles: true }));
  expect(onClick).toHaveBeenCalledTimes(counts ? 1 : 0);
});
