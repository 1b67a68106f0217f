import { type Decimal, decimal } from '../../core/decimal';
import { Facts } from '../../design/cards/Facts';
import { classes } from '../../design/classes';
import { Button } from '../../design/controls/Button';
import { LateNote } from '../../design/controls/LateNote';
import { ValueChoice } from '../../design/fields/ValueChoice';
import { Logo } from '../../design/icons/Logo';
import { formatMoney, formatNumber, formatPrice } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import face from '../list/cardFace.module.css';
import { typeTone } from '../list/typeTone';
import { accountMoney, accountTypeName } from '../model/accountText';
import type { AccountServerType } from '../model/accountTypeOptions';
import type { NewAccountModel } from '../model/newAccountModel';
import styles from './AccountTypeCard.module.css';
import { accountTypeDescription } from './accountTypeDescription';
import { FoldedText } from './FoldedText';

interface Props {
  readonly model: NewAccountModel;
  readonly serverType: AccountServerType;
  readonly onBalance: (balance: Decimal) => void;
  readonly onLeverage: (leverage: number) => void;
  readonly onCreate: () => void;
  readonly isBusy: boolean;
  /** An account of another type is being opened. */
  readonly isDisabled: boolean;
}

const dollars = (amount: Decimal): string => formatMoney(amount, { symbol: '$' });

/** An account type: a preview of its card, its terms, and the button to open one. */
export function AccountTypeCard({ model, serverType, onBalance, onLeverage, onCreate, isBusy, isDisabled }: Props) {
  const { t } = useTexts();
  const { tradingAccountTypeData: data, balance, leverage } = model;
  const kind = { type: data.type, isDemo: serverType === 'demo' };
  const name = accountTypeName(kind, t);
  const isFixed = isBusy || isDisabled;
  const leverages = data.allowedLeverages.length > 0 ? data.allowedLeverages : [leverage];
  const balanceChoice = balance && (
    <ValueChoice
      label={t('realaccount_demo_balance_label')}
      options={data.allowedBalances.map((each) => ({
        value: each.toFixed(),
        title: accountMoney({ currency: 'USD', type: data.type }, each),
      }))}
      value={balance.toFixed()}
      onChange={(value) => onBalance(decimal(value))}
      isDisabled={isFixed}
    />
  );

  return (
    <article className={styles.card}>
      <header className={classes(face.tone, face.face, styles.head)} data-tone={typeTone(kind)}>
        <Logo height={20} color="currentColor" />
        <h2>{name}</h2>
      </header>
      <div className={styles.body}>
        <FoldedText title={name} text={accountTypeDescription(data.type, kind.isDemo ? undefined : data.minDeposit, t)} />
        <Facts
          rows={[
            [t('realaccount_demo_balance_label'), kind.isDemo && (balanceChoice ?? '-')],
            [t('realaccount_min_deposit'), !kind.isDemo && data.minDeposit && dollars(data.minDeposit)],
            [t('realaccount_min_spread'), formatPrice(data.minSpread, 1)],
            [
              t('realaccount_max_leverage'),
              <ValueChoice
                key="leverage"
                label={t('realaccount_max_leverage')}
                options={leverages.map((each) => ({ value: each, title: `1:${each}` }))}
                value={leverage}
                onChange={onLeverage}
                isDisabled={isFixed}
              />,
            ],
            [t('realaccount_trade_size'), `${formatNumber(data.minTradeSize)}–${formatNumber(data.maxTradeSize)}`],
          ]}
        />
        {isBusy && <LateNote />}
        <Button onPress={onCreate} isBusy={isBusy} isDisabled={isDisabled}>
          {t('new_account_signin_button')}
        </Button>
      </div>
    </article>
  );
}
