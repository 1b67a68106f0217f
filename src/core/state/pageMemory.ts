/**
 * UI state that outlives its page, until the user signs out. Add a field here instead of one on a service. State that a link
 * or a reload should restore belongs in the page's address.
 */
export class PageMemory {
  /** Last category on the markets page; 0 = favourites. */
  marketsCategoryId: number | undefined;
  /**
   * Card that the user has swiped to on the accounts page, at this entry of the browser's history. It can be an archived account,
   * which is never selected.
   */
  accountCard: { readonly id: string | undefined; readonly selectedId: string | undefined; readonly entry: unknown } | undefined;
  /** Last category on the deposits page. */
  depositCategoryId: number | undefined;
}
