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

/** Moves a finger over the screen, in steps like a real one. */
export async function drag(page: Page, { x, y }: Point, { x: right, y: down }: Point): Promise<void> {
  const steps = 12;
  await send(page, 'touchStart', { x, y });
  for (let step = 1; step <= steps; step++) await send(page, 'touchMove', { x: x + (right * step) / steps, y: y + (down * step) / steps });
  await send(page, 'touchEnd');
}

interface PressOptions {
  /** More than one for an impatient finger. */
  readonly times?: number;
  readonly hold?: number;
}

export async function middleOf(control: Locator): Promise<Point> {
  const box = await control.boundingBox();
  if (!box) throw new Error(`Not in sight: ${control}`);
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}

/**
 * Presses a control as people do: with a finger that rests on it for a moment. Instant clicks would hide what changes in
 * between. Waits until the control is in view, enabled, still and not covered.
 */
export async function press(control: Locator, { times = 1, hold }: PressOptions = {}): Promise<void> {
  await expect.poll(() => control.isEnabled(), { message: `${control} is enabled` }).toBe(true);
  // Scrolled lists may snap to another place.
  await control.scrollIntoViewIfNeeded();
  // Checks all the rest. A trial of `click` would send events that the app takes for presses of a mouse.
  await control.hover({ trial: true });
  const point = await middleOf(control);
  const page = control.page();
  const last = noticed.get(page);
  // Nobody notices sooner what is new under the finger, and the app takes such a press for the second half of a double tap.
  if (last && Math.hypot(point.x - last.x, point.y - last.y) < 40) await pause(750);
  const isInFrame = await control.evaluate(() => window !== window.top);
  for (let tap = 0; tap < times; tap++) await touch(page, point, hold);
  if (isInFrame && last) noticed.set(page, last);
}
