/**
 * UI state that outlives its page, until the user signs out. Add a field here instead of one on a service. State that a link
 * or a reload should restore belongs in the page's address.
 */
export class PageMemory {
  /** Last category on the markets page; 0 = favourites. */
  marketsCategoryId: number | undefined;
  /** Last category on the deposits page. */
  depositCategoryId: number | undefined;
}
