import type { Analytics } from '../../platform/analytics/analytics';
import type { DepositFormData } from './depositForm';

const english = new Intl.NumberFormat('en', { minimumFractionDigits: 2 });

/** Reports a deposit to analytics, with the parameter names of each service. */
export function reportDeposit(analytics: Pick<Analytics, 'logEvent'>, { provider, conversion }: DepositFormData): void {
  if (conversion.status !== 'done') return;
  const paid = conversion.amount.toNumber();
  const currency = conversion.request.toCurrency;
  analytics.logEvent('deposit_submitted', {
    providerId: String(provider.id),
    depositAmount: paid,
    amount: english.format(conversion.request.amount.toFixed() as Intl.StringNumericLiteral),
    psp_name: provider.title.defaultValue,
    af_content_id: String(provider.id),
    af_content_type: 'deposit',
    af_currency: currency,
    af_revenue: paid,
    revenue: paid,
    currency,
    value: paid,
    firebase_value: paid,
  });
}
