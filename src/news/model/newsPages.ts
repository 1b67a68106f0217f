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

/** Only an empty page is the last one. A short page may lack an unreadable article. */
export const hasMorePages = (pages: NewsPages): boolean => pages.at(-1)?.length !== 0;
