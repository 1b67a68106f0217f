import { classes } from '../../design/classes';
import { useTexts } from '../../l10n/useTexts';
import type { TradingAccount } from '../model/account';
import styles from './AccountMark.module.css';
import face from './cardFace.module.css';
import { cardTone } from './cardTone';

interface Props {
  readonly account: TradingAccount;
  /** For a line of text. */
  readonly isSmall?: boolean;
}

/** A miniature of the account's card. It shows the type, or that the account is a demo one. */
export function AccountMark({ account, isSmall }: Props) {
  const { t } = useTexts();
  return (
    <span className={classes(face.tone, styles.mark, isSmall && styles.small)} data-tone={cardTone(account)} aria-hidden="true">
      {account.isDemo ? t('trading_account_card_account_type_demo') : (account.type ?? account.typeName)?.slice(0, 4)}
    </span>
  );
}
