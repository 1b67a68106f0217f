import { useState } from 'react';
import { Icon } from '../../design/icons/Icon';
import { OptionSheet } from '../../design/options/OptionSheet';
import { useTexts } from '../../l10n/useTexts';
import type { Level } from '../model/orderRules';
import type { StopLossTakeProfitInputMode } from './fieldErrors';
import { levelNames } from './orderTexts';
import styles from './SlTpModeDropdown.module.css';

interface Props {
  readonly level: Level;
  readonly value: StopLossTakeProfitInputMode;
  readonly isCentAccount: boolean;
  readonly onChange: (mode: StopLossTakeProfitInputMode) => void;
}

/** Selects whether a level is typed as a price or an amount. */
export function SlTpModeDropdown({ level, value, isCentAccount, onChange }: Props) {
  const { t } = useTexts();
  const [isOpen, setOpen] = useState(false);
  const name = t(levelNames[level]);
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
      <OptionSheet<StopLossTakeProfitInputMode>
        isOpen={isOpen}
        onClose={() => setOpen(false)}
        title={name}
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
        onChange={onChange}
      />
    </>
  );
}
