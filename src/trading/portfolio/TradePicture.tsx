import { type RefObject, useState } from 'react';
import { currencySign, type TradingAccount } from '../../accounts/model/account';
import { currencyDigits } from '../../core/currencyDigits';
import { Icon } from '../../design/icons/Icon';
import { Logo } from '../../design/icons/Logo';
import { formatMoney, formatNumber } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import type { ClosedTrade } from '../model/historyDays';
import { signedVolume } from '../model/orderRules';
import type { TradingSymbol } from '../model/symbols/symbol';
import { SymbolIcon } from '../pieces/SymbolIcon';
import styles from './TradePicture.module.css';
import { useFittingText } from './useFittingText';

interface Props {
  readonly ref: RefObject<HTMLDivElement | null>;
  readonly trade: ClosedTrade;
  readonly account: TradingAccount;
  readonly symbol: TradingSymbol | undefined;
  /** The user's name. */
  readonly name: string;
  readonly caption: string;
  readonly onCaption: (caption: string) => void;
}

const captionSizes = [27, 23, 19, 16, 13, 11, 9] as const;
const resultSizes = [52, 44, 36, 30, 24] as const;

/** Initials of the first and last name. */
const initials = (name: string): string => {
  const words = name.split(/\s+/).filter(Boolean);
  return [...new Set([words[0], words.at(-1)])].map((word) => [...(word ?? '')][0]?.toUpperCase()).join('');
};

/** The picture of a trade, independent of the screen. The caption is edited in place. */
export function TradePicture({ ref, trade, account, symbol, name, caption, onCaption }: Props) {
  const { t } = useTexts();
  const isLoss = trade.profit.lt(0);
  const result = formatMoney(trade.profit, { symbol: currencySign(account), showPlus: true, hasCents: true });
  const digits = currencyDigits(currencySign(account));
  const decimals = result.length - (digits && digits + 1);
  // The placeholder follows the direction of the page.
  const direction = caption ? 'auto' : undefined;
  // Only as many lines as are visible: a typed one is refused, pasted text loses its last ones.
  const [lastCaption, setLastCaption] = useState(caption);
  const shorten = () => onCaption(caption.length === lastCaption.length + 1 ? lastCaption : caption.slice(0, caption.lastIndexOf('\n')));
  const captionBox = useFittingText(caption, captionSizes, shorten) as RefObject<HTMLDivElement>;
  return (
    <div ref={ref} className={styles.picture} data-theme="light" data-loss={isLoss || undefined}>
      <svg className={styles.line} viewBox="0 0 360 100" aria-hidden="true">
        <path d="M0 84l44-8 40 4 44-20 42 6 44-24 42 6 48-30 26 6 30-22" />
      </svg>
      <div className={styles.words}>
        <div ref={captionBox} className={styles.caption} dir={direction}>
          {/* Without a character in it, a new last line has no height. */}
          <p aria-hidden="true">{`${caption}\u200b`}</p>
          <textarea
            data-picture="without"
            dir={direction}
            maxLength={160}
            aria-label={t('share_trade_caption_hint')}
            placeholder={t('share_trade_caption_hint')}
            value={caption}
            onChange={({ target }) => {
              setLastCaption(caption);
              onCaption(target.value);
            }}
          />
          <span className={styles.pencil} data-picture="without">
            <Icon name="edit" size={18} />
          </span>
        </div>
      </div>
      <div className={styles.row}>
        <SymbolIcon name={trade.symbol} symbol={symbol} />
        <b>{trade.symbol}</b>
        <span className={styles.volume}>{formatNumber(signedVolume(trade), { showPlus: true })}</span>
      </div>
      <div className={styles.row}>
        <span className={styles.label}>{t('share_trade_profit_loss')}</span>
        <strong ref={useFittingText(result, resultSizes)} className={styles.result}>
          <bdi dir="ltr">
            {result.slice(0, decimals)}
            <small>{result.slice(decimals)}</small>
          </bdi>
        </strong>
      </div>
      <div className={styles.row}>
        {name && <span className={styles.initials}>{initials(name)}</span>}
        <span className={styles.name}>{name}</span>
        <Logo height={20} color="currentColor" />
      </div>
    </div>
  );
}
