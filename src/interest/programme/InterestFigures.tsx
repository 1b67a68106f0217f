import type { ReactNode } from 'react';
import type { CustomState } from '../../core/state/customState';
import { useMinute } from '../../core/state/useMinute';
import { Card } from '../../design/cards/Card';
import { Skeleton } from '../../design/controls/Skeleton';
import { ErrorView } from '../../design/feedback/ErrorView';
import { formatDate, utcDay } from '../../l10n/dates';
import { formatMoney, formatNumber } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import type { UserInterest } from '../model/userInterest';
import { Fact } from './Fact';
import styles from './InterestFigures.module.css';

const day = 86_400_000;
/** Days per cycle. Interest is paid at its end. */
const cycle = 30;

interface Props {
  readonly state: CustomState<UserInterest>;
  readonly onRetry: () => unknown;
}

/** The user's earnings. Labels are shown at once, values when they are loaded. */
export function InterestFigures({ state: { data, error }, onRetry }: Props) {
  const { t } = useTexts();
  const now = useMinute();
  if (!data && error !== undefined) {
    return (
      <Card>
        <ErrorView failure={error} onRetry={onRetry} />
      </Card>
    );
  }

  const figure = <Value,>(value: Value | undefined, write: (value: Value) => ReactNode, width = 60): ReactNode =>
    value !== undefined ? write(value) : data ? '-' : <Skeleton width={width} height="1lh" />;
  const start = data?.cycleStartDate;
  const passed = start && Math.min(cycle, Math.max(0, Math.floor((now.getTime() - start.getTime()) / day)));

  return (
    <Card>
      <dl className={styles.pair} data-large>
        <Fact label={t('interest_page_current_tier')}>{figure(data?.currentTier, String)}</Fact>
        <Fact label={t('interest_page_current_cycle')}>{figure(data?.currentCycle, (value) => t('interest_page_cycle', { value }))}</Fact>
      </dl>
      {(!data || passed !== undefined) && (
        <p className={styles.cycle}>
          <span className={styles.bar}>{passed !== undefined && <i style={{ inlineSize: `${(passed / cycle) * 100}%` }} />}</span>
          {figure(passed, (count) => t('interest_days_of_cycle_passed', { count }), 90)}
        </p>
      )}
      <dl className={styles.paid}>
        <Fact label={t('interest_page_total_interest_paid')}>{figure(data?.totalInterestPaid, formatMoney, 90)}</Fact>
      </dl>
      <dl className={styles.pair}>
        <Fact label={t('interest_page_cycle_start_date')}>{figure(start, (value) => formatDate(utcDay(value), 'interestDate'))}</Fact>
        <Fact label={t('interest_page_trading_volume')} note={t('interest_page_trading_volume_period')}>
          {figure(data?.tradingVolume, (value) => t('interest_lots_traded', { count: value.toNumber(), volume: formatNumber(value) }))}
        </Fact>
        <Fact label={t('interest_page_total_funds')} note={t('interest_page_for_current_cycle')}>
          {figure(data?.totalFunds, formatMoney)}
        </Fact>
        <Fact label={t('interest_page_accumulated_interest')} note={t('interest_page_for_current_cycle')}>
          {figure(data?.accumulatedInterest, formatMoney)}
        </Fact>
      </dl>
      {(!data || data.lastWithdrawal) && (
        <p className={styles.withdrawal}>
          {data?.lastWithdrawal ? (
            <>
              {t('interest_page_withdrawal_in')} <bdi>{formatDate(utcDay(data.lastWithdrawal), 'cycleDate')}</bdi>
            </>
          ) : (
            <Skeleton width={140} height="1lh" />
          )}
        </p>
      )}
    </Card>
  );
}
