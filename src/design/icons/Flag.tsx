import { useEffect, useState } from 'react';
import styles from './Flag.module.css';

let urls: ReadonlyMap<string, string> | undefined;

interface Props {
  /** Two letters, such as `GB`. Without a country it shows a question mark. */
  readonly country: string | undefined;
  readonly size?: number | undefined;
}

/** A round flag. Hidden from screen readers, because the country's name is next to it. */
export function Flag({ country, size = 24 }: Props) {
  const [isReady, setReady] = useState(urls !== undefined);
  useEffect(() => {
    if (isReady) return;
    let isGone = false;
    const load = (): void =>
      void import('./flagUrls').then(
        (module) => {
          urls = module.flagUrls;
          if (!isGone) setReady(true);
        },
        // Retries when the network is back. Until then the name suffices.
        () => isGone || addEventListener('online', load, { once: true }),
      );
    load();
    return () => {
      isGone = true;
      removeEventListener('online', load);
    };
  }, [isReady]);

  const url = country && urls?.get(country.toUpperCase());
  const isUnknown = !country || (isReady && !url);
  const look = { className: styles.flag, style: { width: size, height: size } };
  if (url) return <img {...look} src={url} alt="" width={size} height={size} loading="lazy" decoding="async" />;
  return (
    <span {...look} data-unknown={isUnknown || undefined} aria-hidden="true">
      {isUnknown && '?'}
    </span>
  );
}
