import type { NewsPost } from './newsPost';

/** Articles of a category, newest first, by page as received. */
export type NewsPages = readonly (readonly NewsPost[])[];

export const pageSize = 10;

/** Without duplicates: a new article shifts the others to the next page. */
export const postsIn = (pages: NewsPages): readonly NewsPost[] => {
  const posts = new Map<number, NewsPost>();
  for (const post of pages.flat()) if (!posts.has(post.id)) posts.set(post.id, post);
  return [...posts.values()];
};

/** Ends with an empty page, or with one that repeats the page before, as some brokers do. A short page may only lack an unreadable article. */
export const hasMorePages = (pages: NewsPages): boolean => {
  const [last, before] = [pages.at(-1), pages.at(-2)];
  return last?.length !== 0 && (!before || last?.[0]?.id !== before[0]?.id);
};
