import tiers from '../../../assets/interest_tiers.json';
import { type Decimal, decimal } from '../../core/decimal';

export interface InterestTier {
  /** Percent per year. */
  readonly interest: Decimal;
  readonly requiredFunds: { readonly from: Decimal; readonly to: Decimal };
  readonly needKyc: boolean;
  /** Lots to trade in the first cycle, and in each later one. */
  readonly tradingVolumeCycle1: number;
  readonly tradingVolumeCycleOther: number;
}

export const interestTiers: readonly InterestTier[] = tiers.map((tier) => ({
  interest: decimal(tier.interest),
  requiredFunds: { from: decimal(tier.required_funds.from), to: decimal(tier.required_funds.to) },
  needKyc: tier.need_kyc,
  tradingVolumeCycle1: tier.trading_volume_cycle_1,
  tradingVolumeCycleOther: tier.trading_volume_cycle_other,
}));
