import { useState } from 'react';
import { Flag } from '../../design/icons/Flag';
import styles from './SymbolIcon.module.css';

/** Flag of each currency. */
const countries: Readonly<Record<string, string>> = {
  AUD: 'AU',
  CAD: 'CA',
  CHF: 'CH',
  CNH: 'CN',
  EUR: 'EU',
  GBP: 'GB',
  HKD: 'HK',
  JPY: 'JP',
  MXN: 'MX',
  NOK: 'NO',
  NZD: 'NZ',
  SEK: 'SE',
  SGD: 'SG',
  TRY: 'TR',
  USD: 'US',
  ZAR: 'ZA',
};

interface Props {
  readonly name: string;
  readonly iconUrl: string | undefined;
}

/** Both flags of a currency pair, the broker's picture for other instruments, or the first letters. */
export function SymbolIcon({ name, iconUrl }: Props) {
  const [isBroken, setBroken] = useState(false);
  const base = countries[name.slice(0, 3)];
  const quoted = countries[name.slice(3, 6)];
  if (base && quoted) {
    return (
      <span className={styles.pair} aria-hidden="true">
        <Flag country={base} size={24} />
        <Flag country={quoted} size={24} />
      </span>
    );
  }
  return (
    <span className={styles.single} aria-hidden="true">
      {iconUrl && !isBroken ? (
        // As an image, an SVG from the broker cannot run scripts.
        <img src={iconUrl} alt="" width={36} height={36} loading="lazy" decoding="async" onError={() => setBroken(true)} />
      ) : (
        name.slice(0, 2)
      )}
    </span>
  );
}
