import { classes } from '../../design/classes';
import { Icon } from '../../design/icons/Icon';
import { useTexts } from '../../l10n/useTexts';
import { accountStatus, type TradingAccount } from '../model/account';
import { accountLabel, accountStatusText, accountTypeName } from '../model/accountText';
import { useAccountAmounts } from '../model/useAccountAmounts';
import styles from './AccountCard.module.css';
import { Amount } from './Amount';
import face from './cardFace.module.css';
import { cardTone } from './cardTone';

interface Props {
  readonly account: TradingAccount;
  /** A margin call was reported for this account. */
  readonly isMarginCall?: boolean | undefined;
  readonly isSelected: boolean;
  readonly onSelect: () => unknown;
  readonly onOpenDetails?: (() => unknown) | undefined;
}

/** A trading account in the form of a bank card, with live amounts. */
export function AccountCard({ account, isMarginCall, isSelected, onSelect, onOpenDetails }: Props) {
  const { t } = useTexts();
  const { balance, equity, freeMargin } = useAccountAmounts(account);
  const money = (amount: typeof balance) => <Amount of={account} value={amount} />;
  const status = accountStatus(account);
  const chip = status !== 'enabled' && <span className={styles.chip}>{accountStatusText(account, t)}</span>;
  const hasFigures = status === 'enabled' || status === 'readOnly';

  return (
    <article className={classes(face.tone, face.face, styles.card)} data-tone={cardTone(account)}>
      <header className={styles.line}>
        <h2>
          <button type="button" className={styles.name} aria-label={accountLabel(account, t)} aria-pressed={isSelected} onClick={onSelect}>
            {accountTypeName(account, t)}
          </button>
        </h2>
        {onOpenDetails ? (
          <button
            type="button"
            className={styles.number}
            aria-label={`${t('trading_account_details')} ${account.number}`}
            onClick={onOpenDetails}
          >
            {account.number}
            <Icon name="forward" size={16} />
          </button>
        ) : (
          <span>{account.number}</span>
        )}
      </header>
      <div className={styles.line}>
        <strong className={styles.balance}>{money(balance)}</strong>
        {status === 'readOnly' && chip}
      </div>
      {hasFigures ? (
        <dl className={styles.figures}>
          <div>
            <dt>{t('trading_account_card_margin')}</dt>
            <dd data-alert={isMarginCall || undefined}>{money(freeMargin)}</dd>
          </div>
          <div>
            <dt>{t('trading_account_card_equity')}</dt>
            <dd>{money(equity)}</dd>
          </div>
        </dl>
      ) : (
        <div>{chip}</div>
      )}
    </article>
  );
}
