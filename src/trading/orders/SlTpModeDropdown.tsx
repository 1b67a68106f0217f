import { useState } from 'react';
import { currencyWord, type TradingAccount } from '../../accounts/model/account';
import { Icon } from '../../design/icons/Icon';
import { OptionSheet } from '../../design/options/OptionSheet';
import type { TextsInUse } from '../../l10n/texts';
import { useTexts } from '../../l10n/useTexts';
import type { Level } from '../model/orderRules';
import type { StopLossTakeProfitInputMode } from './fieldErrors';
import { levelNames } from './orderTexts';
import styles from './SlTpModeDropdown.module.css';

interface Props {
  readonly level: Level;
  readonly value: StopLossTakeProfitInputMode;
  readonly account: TradingAccount;
  readonly onChange: (mode: StopLossTakeProfitInputMode) => void;
}

function amountTexts(account: TradingAccount, t: TextsInUse['t']): readonly [unit: string, title: string] {
  const word = currencyWord(account);
  if (word === 'CENT') return [t('stop_loss_take_profit_mode_usd_cent_short'), t('stop_loss_take_profit_mode_usd_cent_title')];
  if (word === 'USD') return [t('stop_loss_take_profit_mode_usd_short'), t('stop_loss_take_profit_mode_usd')];
  return [word, `${t('transaction_full_setting_amount_field_option')} (${word})`];
}

/** Selects whether a level is typed as a price or an amount. */
export function SlTpModeDropdown({ level, value, account, onChange }: Props) {
  const { t } = useTexts();
  const [isOpen, setOpen] = useState(false);
  const name = t(levelNames[level]);
  const [unit, amount] = amountTexts(account, t);
  const short = { price: t('stop_loss_take_profit_mode_price_short'), usd: unit };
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
            title: amount,
            subtitle: t(level === 'takeProfit' ? 'take_profit_mode_usd_subtitle' : 'stop_loss_mode_usd_subtitle'),
          },
        ]}
        onChange={onChange}
      />
    </>
  );
}
