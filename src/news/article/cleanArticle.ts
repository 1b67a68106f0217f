import DOMPurify from 'dompurify';
import { tidyArticle } from './tidyArticle';

const elements =
  'a b blockquote br caption code div em figcaption figure h1 h2 h3 h4 h5 h6 hr i img li ol p pre s section small span strong sub sup table tbody td tfoot th thead tr u ul';
const attributes = 'alt class colspan height href rowspan src style width';

/** Sanitizes an article. Returns only elements that are useful for reading, detached from any page. Relative URLs refer to `url`. */
export function cleanArticle(html: string, url: string | undefined): readonly Node[] {
  const article = DOMPurify.sanitize(html, {
    ALLOWED_TAGS: elements.split(' '),
    ALLOWED_ATTR: attributes.split(' '),
    ALLOW_ARIA_ATTR: false,
    ALLOW_DATA_ATTR: false,
    RETURN_DOM_FRAGMENT: true,
  });
  if (!article) return [];
  tidyArticle(article, url);
  return [...article.childNodes];
}
