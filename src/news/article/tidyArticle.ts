import { urlOf } from '../../core/routing/urlOf';

/** Empty elements that the editors' tools leave behind. */
const isBlank = (node: Node): boolean => !node.textContent?.trim();
const isEmptyParagraph = (element: Element): boolean => isBlank(element) && !element.querySelector(':not(br)');

const beside = (node: Node, side: 'previousSibling' | 'nextSibling'): Node | null => {
  let other = node[side];
  while (other?.nodeType === Node.TEXT_NODE && isBlank(other)) other = other[side];
  return other;
};

/** Pictures stand on lines of their own. */
const isText = (node: Node | null): boolean =>
  /^(#text|A|B|CODE|EM|I|S|SMALL|SPAN|STRONG|SU[BP]|U)$/.test(node?.nodeName ?? '') && !isBlank(node as Node);

/** Removes empty elements and fixed widths, so that the app's layout applies, and completes URLs with the article's own. */
export function tidyArticle(article: ParentNode, url?: string): void {
  for (const paragraph of article.querySelectorAll('p')) {
    if (isEmptyParagraph(paragraph)) paragraph.replaceWith(paragraph.ownerDocument.createElement('br'));
  }
  // From the end, because only the last break of a run has its text behind it.
  for (const gap of [...article.querySelectorAll('br')].reverse()) {
    const [before, after] = [beside(gap, 'previousSibling'), beside(gap, 'nextSibling')];
    // An empty line between two texts separates paragraphs.
    const isEmptyLine = before?.nodeName === 'BR' && isText(beside(before, 'previousSibling')) && isText(after);
    // Without a break, a text that stands in no element would touch the paragraph behind it.
    const isBeforeParagraph = after?.nodeName === 'P' && before?.nodeName !== '#text';
    if ((before?.nodeName === 'BR' && !isEmptyLine) || before?.nodeName === 'P' || isBeforeParagraph) gap.remove();
  }
  for (const cell of article.querySelectorAll<HTMLElement>('td, th')) {
    cell.removeAttribute('width');
    cell.style.removeProperty('width');
  }
  for (const [selector, name] of [
    ['img[src]', 'src'],
    // Links within the article have no target in the app.
    ['a[href]:not([href^="#"])', 'href'],
  ] as const) {
    for (const element of article.querySelectorAll(selector)) {
      const address = element.getAttribute(name) ?? '';
      element.setAttribute(name, urlOf(address, url)?.href ?? address);
    }
  }
}
