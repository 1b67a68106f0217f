/*
 * Shows the input fields in their various states: filled, empty, faulty, disabled and without
 * data. The email field and the checkbox take their props from a form, most others from a state of
 * their own. Fields that demonstrate a fixed state, such as the wrong code, get a constant value
 * and a handler that does nothing, so typing cannot change the value they are given. The country
 * list is prepared once, when the module loads, and shared by the phone and country fields.
 */
import { useState } from 'react';
import countries from '../../../assets/countries.json';
import { decimal } from '../../core/decimal';
import { phoneValueOf } from '../../l10n/phone';
import { Checkbox } from '../fields/Checkbox';
import { CountryField } from '../fields/CountryField';
import { NumericStepperField } from '../fields/NumericStepperField';
import { PhoneNumberField } from '../fields/PhoneNumberField';
import { SearchSelect } from '../fields/SearchSelect';
import { Select } from '../fields/Select';
import { TextField } from '../fields/TextField';
import { useForm } from '../form/useForm';
import type { CountryChoice } from '../options/CountrySheet';
import { Specimens } from './Specimens';

/**
 * Replaces isBlocked from the data by the property blocked that the fields expect. The fourth
 * country, index 3, is blocked in any case, so a blocked entry can be seen whatever the data says.
 */
const choices: readonly CountryChoice[] = countries.map(({ isBlocked, ...country }, index) => ({
  ...country,
  blocked: isBlocked || index === 3,
}));
const leverages = [50, 100, 200, 500].map((value) => ({ value, title: `1:${value}` }));

/**
 * The names serve as both value and title of an option, so they must differ from each other.
 */
const banks = ['Northern Trust', 'First Harbour', 'Old Mill (Savings)', 'Alpine Union', 'City and County'];

export function FieldSpecimens() {
  const [password, setPassword] = useState('Secret123');
  // Held as text, as the user typed it, and turned into a number only for a step. A step up makes
  // '0.10' into '0.11'; an empty field counts as 0 and becomes '0.01'. The two digits of toFixed
  // match the digits given to the field.
  const [volume, setVolume] = useState('0.10');
  const [phone, setPhone] = useState(phoneValueOf('7700900123', '44'));
  const [country, setCountry] = useState(choices[0]);
  // Starts undefined, like the leverage below, to show a select in which nothing has been chosen
  // yet.
  const [bank, setBank] = useState<string>();
  const [leverage, setLeverage] = useState<number>();
  const form = useForm({
    start: { email: '', isAgreed: false },
    checks: { email: (typed) => (/\S+@\S+\.\S+/.test(typed) ? undefined : 'This field requires a valid email address.') },
    isReusable: true,
    send: () => undefined,
  });
  return (
    <Specimens title="Fields">
      <TextField label="Email" type="email" placeholder="name@example.com" isClearable {...form.field('email')} />
      <Checkbox label="I agree with the terms and conditions" {...form.field('isAgreed')} />
      <TextField label="Password" type="password" value={password} onChange={setPassword} hint="8 characters or more" />
      <TextField
        label="Code"
        value="12345"
        onChange={() => undefined}
        error="The code is wrong. Please check it and try again."
        isClearable
      />
      <TextField label="Referral code" value="QRV-2041" onChange={() => undefined} isDisabled />
      <PhoneNumberField
        value={phone}
        onChange={setPhone}
        countries={choices}
        country={choices.find(({ shortCode }) => shortCode === 'GB')}
      />
      <PhoneNumberField value={phoneValueOf('')} onChange={setPhone} countries={[]} onRetry={() => undefined} />
      <CountryField label="Country of residence" value={country} onChange={setCountry} countries={choices} isBlockedNoted />
      <Select label="Leverage" value={leverage} onChange={setLeverage} options={leverages} />
      <SearchSelect label="Bank" value={bank} onChange={setBank} options={banks.map((title) => ({ value: title, title }))} />
      <NumericStepperField
        label="Volume"
        value={volume}
        onChange={setVolume}
        onStep={(isUp) =>
          setVolume(
            decimal(volume || 0)
              .plus(isUp ? 0.01 : -0.01)
              .toFixed(2),
          )
        }
        digits={2}
        note="lots"
      />
      <NumericStepperField
        label="Stop loss"
        look="row"
        digits={5}
        value="1.2"
        onChange={() => undefined}
        onStep={() => undefined}
        error="The price must be below 1.08422"
      />
    </Specimens>
  );
}
