import { Fragment, type ReactNode } from 'react';
import { linkTarget } from './linkTarget';
import { isMasked, MaskedText } from './MaskedText';
import styles from './TaggedText.module.css';
import { type TaggedNode, taggedNodes } from './taggedNodes';

interface Props {
  readonly text: string;
  /** Called for links to pages of the app with their location, and for links without an address with an empty text. */
  readonly onLink?: ((location: string) => unknown) | undefined;
}

/** A text with simple tags: `<b>`, `<r>`, `<c>`, `<link href="…">` and `<br>`. */
export function TaggedText({ text, onLink }: Props) {
  const link = (href: string | undefined, content: ReactNode): ReactNode => {
    const target = href ? linkTarget(href) : undefined;
    if (target?.kind === 'outside') {
      return (
        <a className={styles.link} href={target.url} target="_blank" rel="noopener noreferrer">
          {content}
        </a>
      );
    }
    const location = target?.location ?? (href ? undefined : '');
    if (!onLink || location === undefined) return <span className={styles.link}>{content}</span>;
    return (
      <button type="button" className={styles.link} onClick={() => onLink(location)}>
        {content}
      </button>
    );
  };

  const render = (nodes: readonly TaggedNode[]): ReactNode =>
    nodes.map((node, index) => {
      // biome-ignore lint/suspicious/noArrayIndexKey: the nodes of one text never move
      if (typeof node === 'string') return isMasked(node) ? <MaskedText key={index}>{node}</MaskedText> : node;
      const content = render(node.children);
      return (
        // biome-ignore lint/suspicious/noArrayIndexKey: the nodes of one text never move
        <Fragment key={index}>
          {node.tag === 'b' && <b>{content}</b>}
          {node.tag === 'r' && <span className={styles.red}>{content}</span>}
          {node.tag === 'c' && <span className={styles.colored}>{content}</span>}
          {node.tag === 'link' && link(node.href, content)}
        </Fragment>
      );
    });

  return <span className={styles.text}>{render(taggedNodes(text))}</span>;
}
