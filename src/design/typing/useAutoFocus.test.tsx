// @vitest-environment happy-dom
import { act, useRef } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, vi } from 'vitest';
import { useAutoFocus } from './useAutoFocus';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

function Field() {
  const field = useRef<HTMLInputElement>(null);
  useAutoFocus(field);
  return <input ref={field} />;
}

it('gives a field on computers the focus late, but not later than the first character', () => {
  act(() => createRoot(document.body).render(<Field />));
  const press = (key: string) => document.body.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
  press('Tab');
  expect(document.activeElement).toBe(document.body);
  press('5');
  expect(document.activeElement).toBe(document.querySelector('input'));
});
