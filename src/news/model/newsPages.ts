import type { NewsPost } from './newsPost';

/** The posts of a category, newest first, page by page as they came. */
export type NewsPages = readonly (readonly NewsPost[])[];

export const pageSize = 10;

/** Each post once: what was published between two pages moves posts from one to the next. */
export const postsIn = (pages: NewsPages): readonly NewsPost[] => {
  const posts = new Map<number, NewsPost>();
  for (const post of pages.flat()) if (!posts.has(post.id)) posts.set(post.id, post);
  return [...posts.values()];
};

/** Only an empty page is the end: a short one may lack a post that could not be read. */
export const hasMorePages = (pages: NewsPages): boolean => pages.at(-1)?.length !== 0;

/** What was read further down stays, unless there is a gap between it and the newest posts. */
export function withNewest(pages: NewsPages, newest: readonly NewsPost[]): NewsPages {
  const [first = [], ...older] = pages;
  const ids = new Set(newest.map(({ id }) => id));
  const rest = first.filter(({ id }) => !ids.has(id));
  return rest.length < first.length ? [[...newest, ...rest], ...older] : [newest];
}
