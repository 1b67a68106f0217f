import { classes } from '../../design/classes';
import type { TradingAccount } from '../model/account';
import styles from './AccountMark.module.css';
import face from './cardFace.module.css';
import { cardTone } from './cardTone';

/** A miniature of the account's card, which shows its type. */
export function AccountMark({ account }: { readonly account: TradingAccount }) {
  return (
    <span className={classes(face.tone, styles.mark)} data-tone={cardTone(account)} aria-hidden="true">
      {account.type.slice(0, 4)}
    </span>
  );
}
