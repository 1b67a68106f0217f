import { createElement, type ReactNode, useMemo, useState } from 'react';
import { PictureLayer } from '../../design/layers/PictureLayer';
import { ZoomableImage } from '../../design/pictures/ZoomableImage';
import { linkTarget } from '../../design/text/linkTarget';
import styles from './ArticleBody.module.css';
import { ArticleImage } from './ArticleImage';
import { cleanArticle } from './cleanArticle';

/** Advertisements of the website. */
const isHidden = (names: string): boolean => /elementor-widget-container|elementor-element elementor-element/.test(names);
/** Highlighted sections. */
const isStressed = (names: string): boolean => names.includes('article__section--body');

interface Props {
  readonly html: string;
  /** The article's public address. */
  readonly url: string | undefined;
  /** Replaces pictures that cannot be loaded. */
  readonly placeholder: string;
}

/** Renders an article with the app's own elements. None of its HTML becomes part of the page. */
export function ArticleBody({ html, url, placeholder }: Props) {
  const [enlarged, setEnlarged] = useState<{ readonly src: string; readonly alt: string }>();
  const article = useMemo(() => cleanArticle(html, url), [html, url]);

  const render = (node: Node, key: number): ReactNode => {
    if (!(node instanceof HTMLElement))
      return /^(TABLE|TBODY|THEAD|TFOOT|TR)$/.test(node.parentNode?.nodeName ?? '') ? null : node.textContent;
    const names = node.className;
    if (isHidden(names)) return null;
    const name = node.localName;
    if (name === 'img') {
      const size = [node.getAttribute('width'), node.getAttribute('height')].map(Number);
      const image = { src: node.getAttribute('src') ?? '', alt: node.getAttribute('alt') ?? '' };
      const enlarge = node.closest('a') ? undefined : () => setEnlarged(image);
      return <ArticleImage key={key} {...image} size={size} placeholder={placeholder} onEnlarge={enlarge} />;
    }
    if (name === 'br' || name === 'hr') return createElement(name, { key });
    const children = [...node.childNodes].map(render);
    if (name === 'a') {
      const target = linkTarget(node.getAttribute('href') ?? '');
      return target?.kind === 'outside' ? (
        <a key={key} href={target.url} target="_blank" rel="noopener noreferrer">
          {children}
        </a>
      ) : (
        <span key={key}>{children}</span>
      );
    }
    if (name === 'table') {
      return (
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it
        <div key={key} className={styles.wide} tabIndex={0}>
          <table>{children}</table>
        </div>
      );
    }
    const { color, textAlign } = node.style;
    return createElement(
      // The page already has a title.
      name === 'h1' ? 'h2' : name,
      {
        key,
        className: isStressed(names) ? styles.stressed : undefined,
        style: { ...(color && { '--ink': color }), ...(textAlign && { textAlign }) },
        colSpan: node.getAttribute('colspan') ?? undefined,
        rowSpan: node.getAttribute('rowspan') ?? undefined,
      },
      ...children,
    );
  };

  return (
    <>
      <div className={styles.body} dir="auto">
        {article.map(render)}
      </div>
      <PictureLayer isOpen={enlarged !== undefined} onClose={() => setEnlarged(undefined)} title={enlarged?.alt || undefined}>
        {enlarged && <ZoomableImage {...enlarged} />}
      </PictureLayer>
    </>
  );
}
