import { useState } from 'react';
import type { L10NMessage } from '../../core/failures';
import { Button } from '../../design/controls/Button';
import { Card } from '../../design/controls/Card';
import { PillTabBar } from '../../design/controls/PillTabBar';
import { PillTabBarSkeleton } from '../../design/controls/PillTabBarSkeleton';
import { Skeleton } from '../../design/controls/Skeleton';
import { toasts } from '../../design/feedback/toasts';
import { Icon, type IconName } from '../../design/icons/Icon';
import { formatMoney } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import type { MoneyNotice, UserVerificationFlow } from '../../verification/model/moneyRules';
import { currencyDisplay } from '../model/currency';
import styles from './PaymentSystemList.module.css';
import type { PaymentServiceProvider } from './paymentServiceProvider';
import type { PaymentSystemsData } from './paymentSystemsHolder';

type Offered = Extract<PaymentSystemsData, { readonly notice?: undefined }>;

interface Props {
  readonly data: Offered;
  /** The account takes no money at present. */
  readonly isDisabled: boolean;
  readonly onOpen: (provider: PaymentServiceProvider) => void;
  /** The category to begin with, if it is still there. */
  readonly startId: number | undefined;
  readonly onCategory: (categoryId: number) => void;
  readonly onStep: (flow: UserVerificationFlow) => Promise<unknown>;
}

const icons: Readonly<Record<number, IconName>> = { 2: 'card', 3: 'bank', 4: 'wallet' };

/** The ways to pay, under their categories. What is closed comes last and says why. */
export function PaymentSystemList({ data: { groups, descriptions, closed }, isDisabled, startId, onOpen, onCategory, onStep }: Props) {
  const { t, message } = useTexts();
  const [categoryId, setCategoryId] = useState(startId);
  const group = groups.find(({ category }) => category.id === categoryId) ?? groups[0];
  if (!group) return null;

  const select = (id: number): void => {
    setCategoryId(id);
    onCategory(id);
  };
  const icon = icons[group.category.id] ?? 'bill';
  const isOpen = ({ id }: PaymentServiceProvider): boolean => !closed.has(id);

  return (
    <div className={styles.list}>
      <div className={styles.tabs}>
        <PillTabBar
          label={t('deposit_gateway_title')}
          tabs={groups.map(({ category }) => ({ value: category.id, label: message(category.title) }))}
          selected={group.category.id}
          onSelect={select}
        />
      </div>
      <Card hasNoPadding>
        {group.providers.filter(isOpen).map((provider) => (
          <button key={provider.id} type="button" className={styles.row} disabled={isDisabled} onClick={() => onOpen(provider)}>
            <span className={styles.icon}>
              <Icon name={icon} />
            </span>
            <span className={styles.texts}>
              <strong>{message(provider.title)}</strong>
              <Description text={descriptions.get(provider.id)} />
              <small>{limitsOf(provider)}</small>
            </span>
            <Icon name="forward" size={18} />
          </button>
        ))}
        {group.providers.flatMap((provider) => {
          const notice = closed.get(provider.id);
          return notice ? [<ClosedSystem key={provider.id} provider={provider} notice={notice} onStep={onStep} />] : [];
        })}
      </Card>
    </div>
  );
}

/** Its line is kept free until it is known. */
function Description({ text }: { readonly text: L10NMessage | undefined }) {
  const { message } = useTexts();
  if (!text) return <Skeleton width="70%" height={12} />;
  return message(text) ? (
    <span>
      <bdi>{message(text)}</bdi>
    </span>
  ) : null;
}

interface ClosedProps extends Pick<Props, 'onStep'> {
  readonly provider: PaymentServiceProvider;
  readonly notice: MoneyNotice;
}

function ClosedSystem({ provider, notice: { text, step }, onStep }: ClosedProps) {
  const { t, message } = useTexts();
  const [isBusy, setBusy] = useState(false);
  const take = async (flow: UserVerificationFlow): Promise<void> => {
    setBusy(true);
    await onStep(flow).catch(toasts.fail);
    setBusy(false);
  };
  return (
    <div className={styles.closed}>
      <div className={styles.row}>
        <span className={styles.icon}>
          <Icon name="lock" />
        </span>
        <strong className={styles.texts}>{message(provider.title)}</strong>
      </div>
      <p>{t(text)}</p>
      {step && (
        <Button variant="outlined" size="small" isBusy={isBusy} onPress={() => take(step.flow)}>
          {t(step.label)}
        </Button>
      )}
    </div>
  );
}

function limitsOf({ minAmount, maxAmount, accountCurrency }: PaymentServiceProvider): string {
  const symbol = accountCurrency ? currencyDisplay(accountCurrency) : '';
  return `${formatMoney(minAmount, { symbol })} – ${formatMoney(maxAmount, { symbol })}`;
}

export function PaymentSystemListSkeleton() {
  return (
    <div className={styles.list}>
      <div className={styles.tabs}>
        <PillTabBarSkeleton />
      </div>
      <Card hasNoPadding>
        {[0, 1, 2].map((row) => (
          <div key={row} className={styles.row}>
            <Skeleton width={44} height={44} radius={12} />
            <span className={styles.texts}>
              <Skeleton width="50%" height={16} />
              <Skeleton width="70%" height={12} />
              <Skeleton width="30%" height={12} />
            </span>
          </div>
        ))}
      </Card>
    </div>
  );
}
