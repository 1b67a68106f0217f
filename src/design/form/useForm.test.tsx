// @vitest-environment happy-dom
import { act, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { beforeEach, expect, it, vi } from 'vitest';
import { AppException, SubmitCancelled } from '../../core/failures';
import { Button } from '../controls/Button';
import { toasts } from '../feedback/toasts';
import { Select } from '../fields/Select';
import { Form } from './Form';
import { type FormControl, useForm } from './useForm';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
vi.mock('../../l10n/useTexts', () => ({ useTexts: () => ({ message: ({ defaultValue }: { defaultValue: string }) => defaultValue }) }));

interface Values {
  readonly name: string;
  readonly password: string;
}

const send = vi.fn(async (_: Values): Promise<void> => undefined);
let form: FormControl<Values>;

function Page() {
  form = useForm<Values>({
    start: { name: '', password: '' },
    checks: { name: (typed) => (typed.length < 3 ? 'short' : undefined), password: (typed) => (typed === 'a' ? 'weak' : undefined) },
    refusals: (error) => (error instanceof RangeError ? { password: { l10NKey: '', defaultValue: 'refused' } } : undefined),
    send,
  });
  return (
    <Form form={form}>
      <input aria-invalid={form.field('name').error ? true : undefined} />
      <Button type="submit" isDisabled>
        Send
      </Button>
    </Form>
  );
}

const errors = () => [form.field('name').error, form.field('password').error];
const type = (name: keyof Values, value: string): void => act(() => form.field(name).onChange(value));

beforeEach(() => {
  send.mockReset();
  act(() => createRoot(document.createElement('div')).render(<Page />));
});

it('validates a field when it is left, then on every change', () => {
  type('name', 'a');
  expect(errors()[0]).toBeUndefined();
  act(() => form.field('name').onBlur());
  expect(errors()[0]).toBe('short');
  type('name', 'abc');
  expect(errors()[0]).toBeUndefined();
  type('name', 'ab');
  expect(errors()[0]).toBe('short');
});

it('shows no errors after it was sent and cleared', async () => {
  type('name', 'abc');
  act(() => form.field('name').onBlur());
  send.mockImplementation(async () => form.change({ name: '' }));
  await act(() => form.submit());
  expect([form.values.name, errors()]).toEqual(['', [undefined, undefined]]);
});

it('shows the error of a field that was left by a press only after the press, which it might move away', async () => {
  window.dispatchEvent(new MouseEvent('mousedown'));
  act(() => form.field('name').onBlur());
  expect(errors()[0]).toBeUndefined();
  await act(async () => {
    window.dispatchEvent(new MouseEvent('mouseup'));
    await new Promise((resolve) => setTimeout(resolve));
  });
  expect(errors()[0]).toBe('short');
});

it('does not validate while the user switches to another app', () => {
  const hasFocus = vi.spyOn(document, 'hasFocus').mockReturnValue(false);
  act(() => form.field('name').onBlur());
  hasFocus.mockRestore();
  expect(errors()[0]).toBeUndefined();
});

it('submits only valid values, and accepts no further submit while the request runs or after it has succeeded', async () => {
  await act(() => form.submit());
  expect(send).not.toHaveBeenCalled();
  expect(errors()[0]).toBe('short');
  type('name', 'Alex');
  let answer = (): void => undefined;
  send.mockReturnValueOnce(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  await act(async () => {
    void form.submit();
    void form.submit();
  });
  expect(form.isBusy).toBe(true);
  await act(async () => answer());
  await act(() => form.submit());
  expect(form.isBusy).toBe(true);
  expect(send).toHaveBeenCalledExactlyOnceWith({ name: 'Alex', password: '' });
});

it('can be submitted again, without a message, after a submit that was cancelled', async () => {
  const fail = vi.spyOn(toasts, 'fail');
  type('name', 'Alex');
  send.mockRejectedValueOnce(new SubmitCancelled());
  await act(() => form.submit());
  await act(() => form.submit());
  expect(send).toHaveBeenCalledTimes(2);
  expect(fail).not.toHaveBeenCalled();
});

it('is not submitted again by a second tap before anybody can have read why the first one was refused', async () => {
  type('name', 'Alex');
  const button = document.body.appendChild(document.createElement('button'));
  button.onclick = () => form.submit();
  const tap = async (): Promise<void> => {
    button.dispatchEvent(new PointerEvent('pointerdown', { isPrimary: true, bubbles: true }));
    button.dispatchEvent(new MouseEvent('click', { detail: 1, bubbles: true }));
  };
  send.mockRejectedValueOnce(new RangeError());
  await act(tap);
  await act(tap);
  expect(send).toHaveBeenCalledOnce();
  button.remove();
});

it('a refused submit marks no field that is valid, so that it can be changed in peace', async () => {
  await act(() => form.submit());
  type('password', 'a');
  expect(errors()).toEqual(['short', undefined]);
  act(() => form.field('password').onBlur());
  expect(errors()).toEqual(['short', 'weak']);
});

it('shows missing values when an incomplete form is submitted, and sends nothing', async () => {
  const page = document.createElement('div');
  await act(async () => createRoot(page).render(<Page />));
  const button = page.querySelector('button');
  document.body.append(page);
  await act(async () => button?.click());
  expect(errors()[0]).toBe('short');
  type('name', 'Alex');
  await act(async () => button?.click());
  expect(send).not.toHaveBeenCalled();
  page.remove();
});

class Refused extends AppException {
  override readonly fields = new Map([['name', { l10NKey: '', defaultValue: 'taken' }]]);
}

it('shows a rejection at its field until that changes, other errors as a message, and keeps the input', async () => {
  const fail = vi.spyOn(toasts, 'fail');
  type('name', 'Alex');
  send.mockRejectedValueOnce(new Refused());
  await act(() => form.submit());
  expect(errors()).toEqual(['taken', undefined]);
  type('name', 'Alexa');
  send.mockRejectedValueOnce(new RangeError());
  await act(() => form.submit());
  expect([...errors(), form.failure?.cause]).toEqual([undefined, 'refused', expect.any(RangeError)]);
  expect(fail).not.toHaveBeenCalled();
  send.mockRejectedValueOnce(new AppException());
  await act(() => form.submit());
  expect(fail).toHaveBeenCalledOnce();
  expect([errors(), form.failure, form.values.name]).toEqual([[undefined, undefined], undefined, 'Alexa']);
});

let step: (name: string) => void;

function SteppedPage() {
  const [name, setName] = useState('1');
  step = setName;
  form = useForm<Values>({ values: { name, password: '' }, send });
  return null;
}

it('forgets a rejection also when a button changes the value', async () => {
  act(() => createRoot(document.createElement('div')).render(<SteppedPage />));
  send.mockRejectedValueOnce(new Refused());
  await act(() => form.submit());
  expect(errors()[0]).toBe('taken');
  act(() => step('2'));
  expect([errors()[0], form.failure]).toEqual([undefined, undefined]);
});

function BankPage() {
  const bank = useForm({ start: { bank: '' }, checks: { bank: (chosen) => (chosen ? undefined : 'missing') }, send: () => undefined });
  return (
    <form ref={bank.ref} onSubmit={bank.submit}>
      <Select label="Bank" options={[]} {...bank.field('bank')} />
    </form>
  );
}

it('focuses the first invalid field, also one that is selected instead of typed', async () => {
  const root = document.body.appendChild(document.createElement('div'));
  act(() => createRoot(root).render(<BankPage />));
  await act(async () => root.querySelector('form')?.requestSubmit());
  expect(document.activeElement?.getAttribute('aria-label')).toBe('Bank');
});

let price: FormControl<{ price: string }>;

function PricePage() {
  price = useForm<{ price: string }>({
    start: { price: '2' },
    checks: { price: (typed) => (Number(typed) < 15 ? 'too low' : undefined) },
    unfinished: { price: (typed) => typed === '1' },
    send: () => undefined,
  });
  return null;
}

it('shows no error while more typing may fix the value', () => {
  act(() => createRoot(document.createElement('div')).render(<PricePage />));
  const errors = [price.field('price').error];
  for (const typed of ['1', '12', '1']) {
    act(() => price.field('price').onChange(typed));
    errors.push(price.field('price').error);
  }
  act(() => price.field('price').onBlur());
  expect([...errors, price.field('price').error]).toEqual(['too low', undefined, 'too low', undefined, 'too low']);
});
