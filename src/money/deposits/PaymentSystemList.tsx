import { useState } from 'react';
import type { L10NMessage } from '../../core/failures';
import { Card } from '../../design/cards/Card';
import { ListRow } from '../../design/cards/ListRow';
import { PillTabBar } from '../../design/controls/PillTabBar';
import { Skeleton } from '../../design/controls/Skeleton';
import type { IconName } from '../../design/icons/Icon';
import { formatMoney } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import type { MoneyNotice, UserVerificationFlow } from '../../verification/model/moneyRules';
import { StepButton } from '../../verification/pieces/StepButton';
import { currencyDisplay } from '../model/currency';
import { IconTile } from '../pieces/IconTile';
import styles from './PaymentSystemList.module.css';
import type { PaymentServiceProvider } from './paymentServiceProvider';
import type { PaymentSystemsData } from './paymentSystemsHolder';

type Offered = Extract<PaymentSystemsData, { readonly notice?: undefined }>;

interface Props {
  readonly data: Offered;
  /** The account currently accepts no deposits. */
  readonly isDisabled: boolean;
  readonly onOpen: (provider: PaymentServiceProvider) => void;
  /** Initial category, if it still exists. */
  readonly startId: number | undefined;
  readonly onCategory: (categoryId: number) => void;
  readonly onStep: (flow: UserVerificationFlow) => Promise<unknown>;
}

const icons: Readonly<Record<number, IconName>> = { 2: 'card', 3: 'bank', 4: 'wallet' };

/** Payment methods by category. Closed ones come last, with the reason. */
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
          <ListRow
            key={provider.id}
            start={<IconTile icon={icon} />}
            title={message(provider.title)}
            subtitle={<Description text={descriptions.get(provider.id)} provider={provider} />}
            hasArrow
            isDisabled={isDisabled}
            onPress={() => onOpen(provider)}
          />
        ))}
        {group.providers.flatMap((provider) => {
          const notice = closed.get(provider.id);
          return notice ? [<ClosedSystem key={provider.id} provider={provider} notice={notice} onStep={onStep} />] : [];
        })}
      </Card>
    </div>
  );
}

interface DescriptionProps {
  readonly text: L10NMessage | undefined;
  readonly provider: PaymentServiceProvider;
}

/** Reserves its line while loading. */
function Description({ text, provider: { minAmount, maxAmount, accountCurrency } }: DescriptionProps) {
  const { message } = useTexts();
  const symbol = currencyDisplay(accountCurrency);
  const description = text && message(text);
  return (
    <>
      {description === undefined && (
        <span className={styles.line}>
          <Skeleton width="70%" height={12} />
        </span>
      )}
      {description && <bdi>{description}</bdi>}
      {description && '\n'}
      <bdi>
        {formatMoney(minAmount, { symbol })} – {formatMoney(maxAmount, { symbol })}
      </bdi>
    </>
  );
}

interface ClosedProps extends Pick<Props, 'onStep'> {
  readonly provider: PaymentServiceProvider;
  readonly notice: MoneyNotice;
}

function ClosedSystem({ provider, notice: { text, step }, onStep }: ClosedProps) {
  const { t, message } = useTexts();
  return (
    <div className={styles.closed}>
      <ListRow start={<IconTile icon="lock" />} title={message(provider.title)} />
      <p>{t(text)}</p>
      {step && <StepButton step={step} onStep={onStep} variant="outlined" size="small" />}
    </div>
  );
}
