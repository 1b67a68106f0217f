// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { useValidation, type Validation } from './useValidation';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

const validate = (value: string): string | undefined => (value ? (value.length < 3 ? 'short' : undefined) : 'required');

let now: Validation | undefined;

function Form({ value }: { readonly value: string }) {
  now = useValidation(value, validate);
  return null;
}

test('an error waits until the field is left, and then follows every key press', () => {
  const root = createRoot(document.createElement('div'));
  const type = (value: string): string | undefined => {
    act(() => root.render(<Form value={value} />));
    return now?.field.error;
  };
  const move = (to: 'onFocus' | 'onBlur'): string | undefined => {
    act(() => now?.field[to]());
    return now?.field.error;
  };

  expect([type(''), move('onFocus'), type('a')]).toEqual([undefined, undefined, undefined]);
  expect(move('onBlur')).toBe('short');
  expect([move('onFocus'), type(''), type('abc'), type('ab')]).toEqual(['short', 'required', undefined, 'short']);
  expect([type('abc'), move('onBlur'), move('onFocus'), type('a')]).toEqual([undefined, undefined, undefined, undefined]);

  let isRight: boolean | undefined;
  act(() => {
    isRight = now?.check();
  });
  expect([isRight, now?.field.error]).toEqual([false, 'short']);
});
