import { setTimeout as pause } from 'node:timers/promises';
import type { CDPSession, Locator, Page } from 'playwright-core';
import { expect } from 'vitest';

interface Point {
  readonly x: number;
  readonly y: number;
}

const screens = new WeakMap<Page, Promise<CDPSession>>();
/** Where the app has noticed the last touch. */
const noticed = new WeakMap<Page, Point>();

async function send(page: Page, type: 'touchStart' | 'touchMove' | 'touchEnd', finger?: Point): Promise<void> {
  const screen = screens.get(page) ?? page.context().newCDPSession(page);
  screens.set(page, screen);
  await (await screen).send('Input.dispatchTouchEvent', { type, touchPoints: finger ? [finger] : [] });
}

/** Puts a finger on the screen for `hold` milliseconds. */
export async function touch(page: Page, point: Point, hold = 100): Promise<void> {
  noticed.set(page, point);
  await send(page, 'touchStart', point);
  await pause(hold);
  await send(page, 'touchEnd');
}

/** Moves a finger over the screen, in steps like a real one, after it has rested for `rest` milliseconds. */
export async function drag(page: Page, { x, y }: Point, { x: right, y: down }: Point, rest = 0): Promise<void> {
  const steps = 12;
  await send(page, 'touchStart', { x, y });
  await pause(rest);
  for (let step = 1; step <= steps; step++) await send(page, 'touchMove', { x: x + (right * step) / steps, y: y + (down * step) / steps });
  await send(page, 'touchEnd');
}

interface PressOptions {
  /** More than one for an impatient finger. */
  readonly times?: number;
  readonly hold?: number;
}

/** Runs in the page. The first line counts, because the middle of a link with several lines may be beside it. */
function look(control: Element) {
  const { left, top } = control.getBoundingClientRect();
  const line = control.getClientRects()[0] ?? new DOMRect();
  const [x, y] = [line.x + line.width / 2, line.y + line.height / 2];
  const hit = document.elementFromPoint(x, y);
  const isUncovered = hit !== null && (control.contains(hit) || hit.closest('a, button, label')?.contains(control) === true);
  return { right: x - left, down: y - top, isUncovered, isInFrame: window !== window.top };
}

async function find(control: Locator) {
  const { right, down, ...seen } = await control.evaluate(look);
  const box = await control.boundingBox();
  if (!box) throw new Error(`Not in sight: ${control}`);
  return { ...seen, point: { x: box.x + right, y: box.y + down } };
}

export async function middleOf(control: Locator): Promise<Point> {
  let point: Point = { x: 0, y: 0 };
  // The app may render the control anew meanwhile.
  const isFound = async (): Promise<boolean> => {
    ({ point } = await find(control));
    return true;
  };
  await expect.poll(isFound, { message: `${control} is in sight` }).toBe(true);
  return point;
}

/**
 * Presses a control as people do: with a finger that rests on it for a moment. Instant clicks would hide what changes in
 * between. Waits until the control is in view, enabled, still and not covered.
 */
export async function press(control: Locator, { times = 1, hold }: PressOptions = {}): Promise<void> {
  let point: Point = { x: 0, y: 0 };
  let isInFrame = false;
  const reach = async (): Promise<boolean> => {
    // Scrolls, too. A trial of `click` would send events that the app takes for presses of a mouse.
    await control.hover({ trial: true });
    const isEnabled = await control.isEnabled();
    // Lists that were scrolled may have snapped to another place.
    const found = await find(control);
    ({ point, isInFrame } = found);
    return isEnabled && found.isUncovered;
  };
  const waitUntilReached = async (): Promise<void> => expect.poll(reach, { message: `${control} can be pressed` }).toBe(true);
  await waitUntilReached();
  const page = control.page();
  const last = noticed.get(page);
  if (last && Math.hypot(point.x - last.x, point.y - last.y) < 40) {
    // Nobody notices sooner what is new under the finger, and the app takes such a press for the second half of a double tap.
    await pause(1000);
    await waitUntilReached();
  }
  for (let tap = 0; tap < times; tap++) await touch(page, point, hold);
  if (isInFrame && last) noticed.set(page, last);
}
