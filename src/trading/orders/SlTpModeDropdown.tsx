import { useState } from 'react';
import { Sheet } from '../../design/feedback/Sheet';
import { OptionList } from '../../design/fields/OptionList';
import { Icon } from '../../design/icons/Icon';
import { useTexts } from '../../l10n/useTexts';
import type { Level } from '../model/orderRules';
import type { StopLossTakeProfitInputMode } from './fieldErrors';
import styles from './SlTpModeDropdown.module.css';

interface Props {
  readonly level: Level;
  readonly value: StopLossTakeProfitInputMode;
  readonly isCentAccount: boolean;
  readonly onChange: (mode: StopLossTakeProfitInputMode) => void;
}

/** Whether the level is typed as a price or as money. */
export function SlTpModeDropdown({ level, value, isCentAccount, onChange }: Props) {
  const { t } = useTexts();
  const [isOpen, setOpen] = useState(false);
  const name = t(
    level === 'takeProfit' ? 'transaction_full_setting_take_profit_field_label' : 'transaction_full_setting_stop_loss_field_label',
  );
  const short = {
    price: t('stop_loss_take_profit_mode_price_short'),
    usd: t(isCentAccount ? 'stop_loss_take_profit_mode_usd_cent_short' : 'stop_loss_take_profit_mode_usd_short'),
  };
  return (
    <>
      <button
        type="button"
        className={styles.button}
        aria-haspopup="dialog"
        aria-label={`${name}: ${short[value]}`}
        onClick={() => setOpen(true)}
      >
        {short[value]}
        <Icon name="chevronDown" size={16} />
      </button>
      <Sheet isOpen={isOpen} onClose={() => setOpen(false)} title={name}>
        <OptionList<StopLossTakeProfitInputMode>
          label={name}
          value={value}
          options={[
            {
              value: 'price',
              title: t('stop_loss_take_profit_mode_price'),
              subtitle: t('stop_loss_take_profit_mode_price_subtitle'),
            },
            {
              value: 'usd',
              title: t(isCentAccount ? 'stop_loss_take_profit_mode_usd_cent_title' : 'stop_loss_take_profit_mode_usd'),
              subtitle: t(level === 'takeProfit' ? 'take_profit_mode_usd_subtitle' : 'stop_loss_mode_usd_subtitle'),
            },
          ]}
          onSelect={(mode) => {
            setOpen(false);
            onChange(mode);
          }}
        />
      </Sheet>
    </>
  );
}
