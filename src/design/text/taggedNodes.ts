export type Tag = 'b' | 'r' | 'c' | 'link';
export type TaggedNode = string | { readonly tag: Tag; readonly href?: string; readonly children: readonly TaggedNode[] };

const entities: Readonly<Record<string, string>> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'", nbsp: '\u00a0' };
const markup = /<(\/?)([a-z][a-z\d]*)((?:\s[^<>]*)?)\/?>/gi;

const decoded = (text: string): string => text.replace(/&(\w+);/g, (whole, name: string) => entities[name] ?? whole);
const isTag = (name: string): name is Tag => /^(b|r|c|link)$/.test(name);

/**
 * Parses the simple tags of catalogue and server texts: bold, red, coloured, link and line break. All other tags are removed
 * and their text stays, so that external text can never inject HTML.
 */
export function taggedNodes(text: string): readonly TaggedNode[] {
  const root: TaggedNode[] = [];
  const open: { tag: Tag; children: TaggedNode[] }[] = [];
  const add = (node: TaggedNode): void => {
    if (node !== '') (open.at(-1)?.children ?? root).push(node);
  };

  let end = 0;
  const source = text.replace(/\\n/g, '\n');
  for (const match of source.matchAll(markup)) {
    const [whole, slash, rawName = '', attributes = ''] = match;
    add(decoded(source.slice(end, match.index)));
    end = match.index + whole.length;
    const name = rawName.toLowerCase();
    if (name === 'br') add('\n');
    else if (!isTag(name)) continue;
    else if (slash) {
      const index = open.findLastIndex(({ tag }) => tag === name);
      if (index >= 0) open.length = index;
    } else {
      const children: TaggedNode[] = [];
      const href = /\bhref\s*=\s*(?:"([^"]*)"|'([^']*)')/i.exec(attributes);
      add({ tag: name, children, ...(href ? { href: decoded(href[1] ?? href[2] ?? '') } : {}) });
      open.push({ tag: name, children });
    }
  }
  add(decoded(source.slice(end)));
  return root;
}

/** The text without tags. */
export const plainText = (nodes: readonly TaggedNode[]): string =>
  nodes.map((node) => (typeof node === 'string' ? node : plainText(node.children))).join('');
