import type { Option } from '../options/OptionList';
import { OptionSheet } from '../options/OptionSheet';
import { PickField, type PickProps } from './PickField';

interface Props<Value extends string | number> extends PickProps {
  readonly options: readonly Option<Value>[];
  readonly value: Value | undefined;
  readonly onChange: (value: Value) => void;
}

/** A field whose choices open in a sheet. */
export function Select<Value extends string | number>({ options, value, onChange, ...field }: Props<Value>) {
  const chosen = options.find((option) => option.value === value);
  return (
    <PickField {...field} text={chosen?.title ?? ''} start={chosen?.start}>
      {(isOpen, close) => <OptionSheet isOpen={isOpen} onClose={close} title={field.label} {...{ options, value, onChange }} />}
    </PickField>
  );
}
