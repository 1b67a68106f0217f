import { Sheet } from '../layers/Sheet';
import { type Option, OptionList } from './OptionList';

interface Props<Value extends string | number> {
  readonly isOpen: boolean;
  readonly onClose: () => void;
  readonly title: string;
  readonly options: readonly Option<Value>[];
  readonly value: Value | undefined;
  readonly onChange: (value: Value) => void;
}

/** Options in a sheet that closes after the choice. */
export function OptionSheet<Value extends string | number>({ isOpen, onClose, title, options, value, onChange }: Props<Value>) {
  return (
    <Sheet isOpen={isOpen} onClose={onClose} title={title}>
      <OptionList
        label={title}
        options={options}
        value={value}
        onSelect={(next) => {
          onClose();
          onChange(next);
        }}
      />
    </Sheet>
  );
}
