import type { PaymentServiceProvider, PaymentSystemCategory } from './paymentServiceProvider';

export interface PaymentSystemGroup {
  readonly category: PaymentSystemCategory;
  readonly providers: readonly PaymentServiceProvider[];
}

const bySortOrder = (a: { readonly sortOrder: number }, b: { readonly sortOrder: number }): number => a.sortOrder - b.sortOrder;

/** Ways to pay under their categories, both in the broker's order, without the categories that are switched off. */
export function paymentSystemsByCategory(
  providers: readonly PaymentServiceProvider[],
  forbiddenIds: readonly string[],
): readonly PaymentSystemGroup[] {
  const groups = new Map<number, PaymentServiceProvider[]>();
  const categories: PaymentSystemCategory[] = [];
  for (const provider of [...providers].sort(bySortOrder)) {
    const { category } = provider;
    if (forbiddenIds.includes(String(category.id))) continue;
    const group = groups.get(category.id);
    if (group) group.push(provider);
    else {
      groups.set(category.id, [provider]);
      categories.push(category);
    }
  }
  return categories.sort(bySortOrder).map((category) => ({ category, providers: groups.get(category.id) ?? [] }));
}
