import type { Decimal } from '../../core/decimal';
import { optional, optionalTime, required } from '../../core/wire/json';
import { optionalDecimal } from '../../core/wire/readDecimal';

/** The user's earnings. All values are missing before they have started. */
export interface UserInterest {
  readonly currentTier?: number | undefined;
  readonly currentCycle?: number | undefined;
  readonly totalInterestPaid?: Decimal | undefined;
  readonly cycleStartDate?: Date | undefined;
  /** In lots. */
  readonly tradingVolume?: Decimal | undefined;
  readonly totalFunds?: Decimal | undefined;
  readonly accumulatedInterest?: Decimal | undefined;
  readonly lastWithdrawal?: Date | undefined;
}

export function readUserInterest(json: unknown): UserInterest {
  const map = required(json, 'map', 'readUserInterest');
  return {
    currentTier: optional(map.current_tier, 'int', 'current_tier'),
    currentCycle: optional(map.current_cycle, 'int', 'current_cycle'),
    totalInterestPaid: optionalDecimal(map.total_interest_paid, 'total_interest_paid'),
    cycleStartDate: optionalTime(map.cycle_start_date, 'cycle_start_date'),
    tradingVolume: optionalDecimal(map.trading_volume, 'trading_volume'),
    totalFunds: optionalDecimal(map.total_funds, 'total_funds'),
    accumulatedInterest: optionalDecimal(map.accumulated_interest, 'accumulated_interest'),
    lastWithdrawal: optionalTime(map.last_withdrawal, 'last_withdrawal'),
  };
}

export function writeUserInterest(figures: UserInterest): object {
  const entries = {
    current_tier: figures.currentTier,
    current_cycle: figures.currentCycle,
    total_interest_paid: figures.totalInterestPaid?.toString(),
    cycle_start_date: figures.cycleStartDate?.toISOString(),
    trading_volume: figures.tradingVolume?.toString(),
    total_funds: figures.totalFunds?.toString(),
    accumulated_interest: figures.accumulatedInterest?.toString(),
    last_withdrawal: figures.lastWithdrawal?.toISOString(),
  };
  return Object.fromEntries(Object.entries(entries).filter(([, value]) => value !== undefined));
}
