import { formatMoney, formatPercent } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import type { InterestTier } from '../model/interestTiers';
import { Fact } from './Fact';
import styles from './TierCard.module.css';

interface Props {
  readonly tier: InterestTier;
  readonly number: number;
  /** The user's current tier. */
  readonly isCurrent: boolean;
}

export function TierCard({ tier: { interest, requiredFunds, needKyc, ...volumes }, number, isCurrent }: Props) {
  const { t } = useTexts();
  return (
    <section className={styles.card} aria-current={isCurrent || undefined}>
      <header>
        <h3>{t('interest_page_tier', { value: number })}</h3>
        <strong>{formatPercent(interest)}</strong>
      </header>
      <dl>
        <Fact label={t('interest_page_required_fund')}>
          <bdi>
            {formatMoney(requiredFunds.from)} - {formatMoney(requiredFunds.to)}
          </bdi>
        </Fact>
        <Fact label={t('interest_page_kyc')}>{t(needKyc ? 'interest_page_kyc_required' : 'interest_page_kyc_not_required')}</Fact>
        <Fact label={t('interest_page_trading_volume')} note={t('interest_page_1st_cycle')}>
          {volumes.tradingVolumeCycle1}
        </Fact>
        <Fact label={t('interest_page_trading_volume')} note={t('interest_page_other_cycles')}>
          {volumes.tradingVolumeCycleOther}
        </Fact>
      </dl>
    </section>
  );
}
