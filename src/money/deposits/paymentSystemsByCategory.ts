import { groupBy } from '../../core/groupBy';
import type { PaymentServiceProvider, PaymentSystemCategory } from './paymentServiceProvider';

export interface PaymentSystemGroup {
  readonly category: PaymentSystemCategory;
  readonly providers: readonly PaymentServiceProvider[];
}

const bySortOrder = (a: { readonly sortOrder: number }, b: { readonly sortOrder: number }): number => a.sortOrder - b.sortOrder;

/** Groups payment methods by category in the broker's order, without disabled categories. */
export function paymentSystemsByCategory(
  providers: readonly PaymentServiceProvider[],
  forbiddenIds: readonly string[],
): readonly PaymentSystemGroup[] {
  const offered = providers.filter(({ category }) => !forbiddenIds.includes(String(category.id))).toSorted(bySortOrder);
  const groups = [...groupBy(offered, ({ category }) => category.id).values()];
  return groups
    .flatMap((members) => (members[0] ? [{ category: members[0].category, providers: members }] : []))
    .sort((a, b) => bySortOrder(a.category, b.category));
}
