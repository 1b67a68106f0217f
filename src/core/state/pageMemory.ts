/**
 * What pages remember after they close, until the user signs out. A new page adds its field here, not to a service.
 * What a link or a reload should bring back belongs into the page's address instead.
 */
export class PageMemory {
  /** Category opened last on the markets page; 0 are the favourites. */
  marketsCategoryId: number | undefined;
  /** Category opened last among the ways to deposit. */
  depositCategoryId: number | undefined;
}
