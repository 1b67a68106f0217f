// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, vi } from 'vitest';
import { ZoomableImage } from './ZoomableImage';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

it('zooms with a double tap, and keeps its zoom while two quick moves follow each other', () => {
  const root = document.body.appendChild(document.createElement('div'));
  act(() => createRoot(root).render(<ZoomableImage src="passport.png" alt="" />));
  const frame = root.firstElementChild as HTMLElement;
  frame.setPointerCapture = () => undefined;
  let timeStamp = 0;
  const touch = (by: number): void => {
    timeStamp += 100;
    for (const [type, clientX] of [
      ['pointerdown', 100],
      ['pointermove', 100 + by],
      ['pointerup', 100 + by],
    ] as const) {
      const event = new PointerEvent(type, { bubbles: true, pointerId: 1, clientX, clientY: 100 });
      frame.dispatchEvent(Object.defineProperty(event, 'timeStamp', { value: timeStamp }));
    }
  };
  const zoom = (): string | undefined => /scale\((.*)\)/.exec(root.querySelector('img')?.style.transform ?? '')?.[1];
  touch(0);
  touch(0);
  expect(zoom()).toBe('2.5');
  touch(40);
  touch(40);
  expect(zoom()).toBe('2.5');
  touch(0);
  touch(0);
  expect(zoom()).toBe('1');
});
