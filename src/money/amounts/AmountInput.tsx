import { type ChangeEvent, useLayoutEffect, useRef, useState } from 'react';
import { decimal } from '../../core/decimal';
import { correctText } from '../../design/typing/correctText';
import { isTyped } from '../../design/typing/isTyped';
import { typedNumber } from '../../design/typing/typedNumber';
import { useAutoFocus } from '../../design/typing/useAutoFocus';
import { latinDigits } from '../../l10n/latinDigits';
import { decimalSeparator, formatNumber } from '../../l10n/money';
import { readNumber } from '../../l10n/readNumber';
import { useTexts } from '../../l10n/useTexts';
import styles from './AmountInput.module.css';

interface Props {
  readonly id: string;
  /** With a decimal point and without grouping. */
  readonly value: string;
  /** How many decimals can be typed. */
  readonly digits: number;
  readonly onChange: (value: string) => void;
  readonly isWrong: boolean;
  readonly isDisabled?: boolean | undefined;
}

const maxLength = 15;
const counted = /[\d.,]/g;

/**
 * Further decimals are ignored while typing. Dinars have three, but an amount has to be what it looks like: where a point stands before
 * decimals, "12,500" is twelve thousand five hundred.
 */
function read(text: string, separator: string, digits: number): string | undefined {
  const number = readNumber(text, { separator, digits: Math.min(digits, 2) });
  const { length } = number?.split('.')[1] ?? '';
  return number?.slice(0, number.length - Math.max(0, length - digits));
}

/** Groups digits while typing: "1234." becomes "1,234.". */
function shown(value: string, separator: string): string {
  const [whole = '', decimals] = value.split('.');
  const groups = whole && formatNumber(decimal(whole));
  return decimals === undefined ? groups : `${groups}${separator}${decimals}`;
}

/** Number of characters after the caret, without group separators, which may appear and disappear. */
const restAfter = (text: string, caret: number, group: string): number =>
  (text.slice(caret).replaceAll(group, '').match(counted) ?? []).length;

function caretBefore(text: string, rest: number, group: string): number {
  let caret = text.length;
  for (let left = rest; left > 0 && caret > 0; caret--) if (text[caret - 1] !== group) left--;
  return caret;
}

/** The large amount field of a form. Groups digits while typing. */
export function AmountInput({ id, value, digits, onChange, isWrong, isDisabled }: Props) {
  useTexts();
  const input = useRef<HTMLInputElement>(null);
  useAutoFocus(input);
  const rest = useRef<number>(undefined);
  const separator = decimalSeparator();
  const group = separator === ',' ? '.' : ',';
  const [typed, setTyped] = useState<string>();
  const isAsTyped = typed !== undefined && read(typed, separator, digits) === value;
  const settled = { text: isAsTyped ? typed : shown(value, separator), isAsTyped };
  /** Text of an input method, which would write it again if groups appeared in it: 1250 would become 12,500. */
  const [composed, setComposed] = useState<typeof settled & { readonly value: string }>();
  const current = composed?.value === value ? composed : settled;
  const { text } = current;

  useLayoutEffect(() => {
    const element = input.current;
    const behind = rest.current;
    rest.current = undefined;
    if (!element || behind === undefined || document.activeElement !== element) return;
    const caret = caretBefore(element.value, behind, group);
    element.setSelectionRange(caret, caret);
  });

  const change = ({ target, nativeEvent }: ChangeEvent<HTMLInputElement>): void => {
    const { data, isComposing } = nativeEvent as InputEvent;
    const typedText = typedNumber(target, nativeEvent);
    const entered = latinDigits(typedText);
    const caret = target.selectionStart ?? entered.length;
    // The caret may stand within composed text.
    const start = target.value.lastIndexOf(data ?? '', caret);
    const end = start + (data?.length ?? 0);
    const ungrouped = (part: string): string => part.replaceAll(group, '');
    // Separators that were neither typed nor pasted were added by this field.
    const meant =
      current.isAsTyped || !isTyped(nativeEvent)
        ? entered
        : ungrouped(entered.slice(0, start)) + entered.slice(start, end) + ungrouped(entered.slice(end));
    const next = read(meant, separator, digits);
    if (next === undefined || next.length > maxLength) {
      // Ends the composition, without an event.
      correctText(target, settled.text);
      setComposed(undefined);
      return;
    }
    // "2,33" may continue as "2,330.50": until then the separator stays as typed.
    setTyped(next.includes('.') && /^\d{1,3}[.,]\d{0,3}$/.test(meant) ? meant : undefined);
    setComposed(isComposing ? { text: typedText, isAsTyped: current.isAsTyped, value: next } : undefined);
    // Setting the caret would end the composition.
    rest.current = isComposing && typedText === target.value ? undefined : restAfter(entered, caret, group);
    onChange(next);
  };

  return (
    <input
      ref={input}
      id={id}
      className={styles.input}
      data-wrong={isWrong || undefined}
      data-length={text.length > 12 ? 'longest' : text.length > 8 ? 'long' : undefined}
      value={text}
      placeholder="0"
      inputMode="decimal"
      autoComplete="off"
      enterKeyHint="done"
      aria-required
      disabled={isDisabled}
      aria-invalid={isWrong || undefined}
      aria-describedby={`${id}-note`}
      onChange={change}
      onCompositionEnd={({ currentTarget: { value: entered, selectionStart } }) => {
        rest.current = restAfter(entered, selectionStart ?? entered.length, group);
        setComposed(undefined);
      }}
      onBlur={() => setTyped(undefined)}
    />
  );
}
