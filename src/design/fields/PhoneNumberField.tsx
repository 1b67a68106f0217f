import { useEffect, useEffectEvent, useId, useRef, useState } from 'react';
import { latinDigits } from '../../l10n/latinDigits';
import { countryOfNumber, digitsIn, isCodeBegun, type PhoneNumberValue, phoneValueOf, withoutPhoneCode } from '../../l10n/phone';
import { type FormatPhone, loadPhoneFormat } from '../../l10n/phoneFormat';
import { useTexts } from '../../l10n/useTexts';
import { IconButton } from '../controls/IconButton';
import { Flag } from '../icons/Flag';
import { Icon } from '../icons/Icon';
import { type CountryChoice, CountrySheet, countryName } from '../options/CountrySheet';
import { focusNext } from '../typing/focusNext';
import { FieldFrame, type FieldProps } from './FieldFrame';
import styles from './PhoneNumberField.module.css';

interface Props<Country extends CountryChoice> extends Omit<FieldProps, 'label' | 'hint'> {
  readonly value: PhoneNumberValue;
  readonly onChange: (value: PhoneNumberValue, country: Country | undefined) => void;
  readonly countries: readonly Country[];
  /** Required where several countries share a code; otherwise it follows from the value. */
  readonly country?: Country | undefined;
  readonly isCountryFixed?: boolean | undefined;
  /** Loads the countries again if they are missing: without them the field cannot be used. */
  readonly onRetry?: (() => unknown) | undefined;
  /** Users type their e-mail address here, and password managers fill it in. */
  readonly onEmail?: ((address: string) => void) | undefined;
  readonly autoComplete?: 'tel-national' | 'username' | undefined;
}

const longest = 18;

export function PhoneNumberField<Country extends CountryChoice>({
  value,
  onChange,
  countries,
  country: given,
  error,
  name,
  isDisabled: isOff = false,
  isCountryFixed = false,
  onFocus,
  onBlur,
  onRetry,
  onEmail,
  autoComplete = 'tel-national',
}: Props<Country>) {
  const { t } = useTexts();
  const id = useId();
  const input = useRef<HTMLInputElement>(null);
  /** What was typed into the empty field, with the first zero and the country code that a number loses. Empty after other changes. */
  const keys = useRef('');
  const [isOpen, setOpen] = useState(false);
  const [picked, setPicked] = useState(given);
  const [format, setFormat] = useState<{ apply: FormatPhone }>();
  const [typed, setTyped] = useState(value.nationalNumber);
  /**
   * A country code that the user has begun to type. Once complete, it stands in front of the number. Before the countries are loaded,
   * the whole number.
   */
  const [begunCode, setBegunCode] = useState('');
  /** The digits after a typed code tell which of the countries with this code it is. */
  const [isCodeTyped, setCodeTyped] = useState(false);
  /** Text of an input method, which would write it again if it changed: digits and letters would double. */
  const [composed, setComposed] = useState<string>();

  useEffect(() => {
    loadPhoneFormat().then(
      (apply) => setFormat({ apply }),
      // Without the formatter the digits are shown ungrouped.
      () => undefined,
    );
  }, []);

  const isLoaded = countries.length > 0;
  const isDisabled = isOff || (!isLoaded && onRetry !== undefined);
  const country =
    [given, picked].find((each) => each?.phoneCode === value.phoneCode) ??
    countries.find(({ phoneCode }) => phoneCode && phoneCode === value.phoneCode);
  // The form's value wins; the typed text only adds the grouping.
  const plain = digitsIn(typed) === value.nationalNumber ? typed : value.nationalNumber;
  const unformatted = { text: plain, caret: plain.length, phoneCode: value.phoneCode };
  const { text: number, phoneCode: shownCode } = format?.apply(unformatted, value.phoneCode) ?? unformatted;
  const isCodeShown = (number !== '' || begunCode === '') && !composed?.startsWith('+');
  const text = composed ?? (number || begunCode);

  const type = (content: string, at: number, isComposing = false): void => {
    const isNext = content.slice(0, -1) === text && (text === '' || keys.current !== '');
    // At the end of a composition, nothing has changed.
    if (content !== text) keys.current = isNext ? keys.current + content.slice(-1) : '';
    // Waiting for the "@" would lose what is typed before it. Pasted numbers may begin with "Tel.", or end with a name.
    const isEmail = /@|^\s*\p{L}\P{Nd}*$|^\P{L}*\p{Nd}\p{L}$/u.test(content) || (composed && /\p{L}/u.test(content));
    if (onEmail && isEmail && !isComposing) {
      // The address may begin with digits, which the field has grouped.
      const address = content.startsWith(number) ? digitsIn(number) + content.slice(number.length) : content;
      onEmail((keys.current || address).trim());
      return;
    }
    const behind = content.length - at;
    // Phones copy numbers from the contacts with an invisible mark in front.
    const digits = latinDigits(content).replace(/^[^\d+]+/, '');
    const isPasted = content.length > text.length + 1;
    // In front of a number, a plus or zero that was added says nothing about its country.
    const raw = behind === 0 || isPasted ? digits.replace(/^00/, '+') : digits.replace('+', '');
    const hasCode = raw.startsWith('+');
    const whole = isCodeTyped && !hasCode ? `+${value.phoneCode}${raw}` : raw;
    const owner = isCountryFixed ? country : countryOfNumber(whole, country, countries);
    setCodeTyped(isCodeTyped || hasCode);
    const phoneCode = owner?.phoneCode ?? value.phoneCode;
    const isBegun = isLoaded ? isCodeBegun(raw, phoneCode) : raw.startsWith('+');
    setBegunCode(isBegun ? raw : '');
    const national = isBegun ? '' : hasCode ? withoutPhoneCode(raw, phoneCode) : raw;
    const allowed = national.replace(/[^\d\s-]/g, '').slice(0, longest);
    const caret = Math.min(Math.max(national.length - behind, 0), allowed.length);
    const next = format?.apply({ text: allowed, caret }, phoneCode) ?? { text: allowed, caret };
    setComposed(isComposing ? content : undefined);
    if (input.current && !isBegun && !isComposing) {
      // Set before React does: it would move the caret to the end, even if only a space was deleted and nothing changes.
      input.current.value = next.text;
      input.current.setSelectionRange(next.caret, next.caret);
    }
    setTyped(next.text);
    setPicked(owner);
    onChange(phoneValueOf(next.text, phoneCode), owner);
  };

  const endCode = useEffectEvent(() => {
    if (begunCode && composed === undefined) type(begunCode, begunCode.length);
  });
  // A number with its code may have been filled in before the countries were there.
  useEffect(() => {
    if (isLoaded) endCode();
  }, [isLoaded]);

  const missing = !isLoaded && onRetry ? t('country_picker_empty_note') : undefined;
  const flag = <Flag country={country?.shortCode} />;
  return (
    <>
      <FieldFrame
        id={id}
        label={t('registration_phone_field_label')}
        error={error && (missing ?? error)}
        hint={missing}
        isDisabled={isDisabled}
        start={
          isCountryFixed ? (
            <span className={styles.badge}>{flag}</span>
          ) : (
            <button
              type="button"
              className={styles.badge}
              disabled={isDisabled || !isLoaded}
              aria-haspopup="dialog"
              aria-label={`${t('country_selection_title')}${country ? `: ${countryName(country)}` : ''}`}
              onClick={() => setOpen(true)}
            >
              {flag}
              <Icon name="chevronDown" size={16} />
            </button>
          )
        }
        end={missing && <IconButton icon="refresh" label={t('button_retry')} onPress={onRetry} />}
      >
        <label className={styles.number} dir="ltr" style={{ '--length': text.length }}>
          {shownCode && isCodeShown && <span>+{shownCode}</span>}
          <input
            ref={input}
            id={id}
            name={name}
            type="tel"
            inputMode="tel"
            autoComplete={autoComplete}
            enterKeyHint="next"
            value={text}
            disabled={isDisabled}
            aria-required
            aria-invalid={error ? true : undefined}
            aria-describedby={`${id}-note`}
            onChange={({ target, nativeEvent }) =>
              type(target.value, target.selectionStart ?? target.value.length, (nativeEvent as InputEvent).isComposing)
            }
            onKeyDown={focusNext}
            onFocus={onFocus}
            onCompositionEnd={({ currentTarget: { value: content, selectionStart } }) => type(content, selectionStart ?? content.length)}
            onBlur={onBlur}
          />
        </label>
      </FieldFrame>
      <CountrySheet
        isOpen={isOpen}
        onClose={() => setOpen(false)}
        countries={countries}
        onSelect={(next) => {
          setPicked(next);
          setBegunCode('');
          setCodeTyped(false);
          onChange(phoneValueOf(number, next.phoneCode), next);
          // After the sheet has closed and returned the focus.
          requestAnimationFrame(() => input.current?.focus());
        }}
      />
    </>
  );
}
