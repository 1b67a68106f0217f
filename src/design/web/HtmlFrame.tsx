import { useState } from 'react';
import { useTexts } from '../../l10n/useTexts';
import styles from './HtmlFrame.module.css';

interface Props {
  /** An external HTML fragment. It is displayed, but its scripts never run. */
  readonly html: string;
  readonly title: string;
}

/** A property of the app's own page. */
const appStyle = (name: string): string => getComputedStyle(document.documentElement).getPropertyValue(name).trim();

const style = (): string => `
:root { color-scheme: ${appStyle('color-scheme')}; font-size: ${appStyle('font-size')} }
body { margin: 0; color: ${appStyle('--text')}; font: 400 1rem/1.5 Roboto, system-ui, sans-serif; overflow-wrap: break-word }
h1, h2, h3, .title { margin: 0 0 12px; font-size: 1.1875rem; font-weight: 700; line-height: 1.3 }
p, .description { margin: 12px 0 }
.attention { margin: 20px 0; padding: 0 16px; border-inline-end: 4px solid ${appStyle('--primary')}; font-weight: 700; line-height: 1.4 }
table { width: 100%; border-collapse: collapse } td, th { padding: 10px 0; border-bottom: 1px solid ${appStyle('--line')}; text-align: start; vertical-align: top }
td + td { padding-inline-start: 12px; font-weight: 600; overflow-wrap: anywhere } a { color: ${appStyle('--primary')} } img { max-width: 100% }`;

/**
 * Displays HTML of an external service in a sandboxed frame, without scripts and without access to the app. Links open in a
 * new tab.
 */
export function HtmlFrame({ html, title }: Props) {
  const { locale } = useTexts();
  const [page] = useState(() => `<base target="_blank"><style>${style()}</style>`);
  return (
    <iframe
      className={styles.frame}
      title={title}
      sandbox="allow-popups allow-popups-to-escape-sandbox"
      srcDoc={`<!doctype html><html lang="${locale.language}"><head><meta charset="utf-8">${page}</head><body dir="auto">${html}</body></html>`}
    />
  );
}
