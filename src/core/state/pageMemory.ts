/**
 * UI state that outlives its page, until the user signs out. Add a field here instead of one on a service. State that a link
 * or a reload should restore belongs in the page's address.
 */
export class PageMemory {
  /** Last category on the markets page; 0 = favourites. */
  marketsCategoryId: number | undefined;
  /**
   * Cards that the user has swiped to on the accounts page, by the key of its entry in the browser's history. It can be an archived
   * account, which is never selected.
   */
  readonly accountCards = new Map<string | undefined, { readonly id: string | undefined; readonly selectedId: string | undefined }>();
  /** Last category on the deposits page. */
  depositCategoryId: number | undefined;
}
