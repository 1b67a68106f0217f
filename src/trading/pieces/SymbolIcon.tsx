import { useState } from 'react';
import { Flag } from '../../design/icons/Flag';
import { Icon } from '../../design/icons/Icon';
import type { TradingSymbol } from '../model/symbols/symbol';
import styles from './SymbolIcon.module.css';
import { letterPicture, symbolPicture } from './symbolPicture';

interface Props {
  readonly name: string;
  /** Undefined if it is not listed, or not yet. */
  readonly symbol: Pick<TradingSymbol, 'baseName' | 'iconUrl'> | undefined;
}

/** The app's own icon of an instrument, else the broker's, else a letter. */
export function SymbolIcon({ name, symbol: { baseName, iconUrl } = { baseName: name, iconUrl: undefined } }: Props) {
  const [isBroken, setBroken] = useState(false);
  const known = symbolPicture(baseName) ?? symbolPicture(name);
  if (!known && iconUrl && !isBroken) {
    return (
      <span className={styles.single} aria-hidden="true">
        {/* An image, because it runs no script that an SVG may contain. */}
        <img src={iconUrl} alt="" width={36} height={36} loading="lazy" decoding="async" onError={() => setBroken(true)} />
      </span>
    );
  }
  const { flags, letters, icon, tone } = known ?? letterPicture(baseName);
  const size = flags?.length === 2 ? 24 : 36;
  return (
    <span className={flags?.length === 2 ? styles.pair : styles.single} data-tone={tone} data-letters={letters?.length} aria-hidden="true">
      {flags?.map((country) => (
        <Flag key={country} country={country} size={size} />
      ))}
      {icon ? <Icon name={icon} size={24} /> : letters}
    </span>
  );
}
