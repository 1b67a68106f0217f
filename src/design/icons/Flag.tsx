import { useEffect, useState } from 'react';
import styles from './Flag.module.css';

let urls: ReadonlyMap<string, string> | undefined;

interface Props {
  /** Two letters, as `GB`. Without a country there is a question mark. */
  readonly country: string | undefined;
  readonly size?: number | undefined;
}

/** A round flag. The name of the country stands beside it, so it says nothing itself. */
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
        // The name of the country stands beside it until the line is back.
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
