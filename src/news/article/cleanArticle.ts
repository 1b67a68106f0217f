import DOMPurify from 'dompurify';
import { tidyArticle } from './tidyArticle';

const elements =
  'a b blockquote br caption code div em figcaption figure h1 h2 h3 h4 h5 h6 hr i img li ol p pre s section small span strong sub sup table tbody td tfoot th thead tr u ul';
const attributes = 'alt class colspan height href rowspan src style width';

/** An article from outside as plain elements that are part of no page: of all that it may hold, only what is good to read. */
export function cleanArticle(html: string): readonly Node[] {
  const article = DOMPurify.sanitize(html, {
    ALLOWED_TAGS: elements.split(' '),
    ALLOWED_ATTR: attributes.split(' '),
    ALLOW_ARIA_ATTR: false,
    ALLOW_DATA_ATTR: false,
    RETURN_DOM_FRAGMENT: true,
  });
  if (!article) return [];
  tidyArticle(article);
  return [...article.childNodes];
}
