import { currencyDigits } from '../../core/currencyDigits';
import { Facts } from '../../design/cards/Facts';
import { StatusSteps } from '../../design/cards/StatusSteps';
import { formatDate } from '../../l10n/dates';
import { formatMoney } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import type { TransactionDetails } from '../model/transaction';
import { overviewStatus } from './overviewStatus';
import { overviewTexts } from './overviewTexts';
import { ProgressMark } from './ProgressMark';
import styles from './TransactionOverview.module.css';

interface Props {
  readonly details: TransactionDetails;
  /** The account's unit, if known. */
  readonly currency: string | undefined;
  /** The page opened right after the payment. */
  readonly isFresh: boolean;
}

export function TransactionOverview({ details, currency, isFresh }: Props) {
  const { t, message } = useTexts();
  const { type, status, usdAmount, accountCurrency, from, fromText, to, toText, processLog = [], number } = details;
  const { look, text } = overviewStatus({ type, status }, isFresh);
  const texts = overviewTexts(type);
  const unit = currency ?? accountCurrency?.code ?? '';
  // The number tells accounts of the same type apart.
  const side = (text: string, place: string | undefined): string => `${text} ${place ?? ''}`.trim();
  const isEmpty = !fromText && !toText && processLog.length === 0 && !number;
  return (
    <>
      <header className={styles.head} data-progress={look}>
        <ProgressMark look={look} />
        <p className={styles.amount} dir="ltr">
          <strong>{usdAmount ? formatMoney(usdAmount, { digits: currencyDigits(unit) }) : '--'}</strong> {unit}
        </p>
        <p className={styles.status} role="status">
          {t(text)}
        </p>
      </header>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: nothing else here takes the focus, and keys have to scroll it on small screens */}
      <section className={styles.card} tabIndex={0}>
        <Facts
          rows={[
            [t(texts.from), fromText && side(fromText, from)],
            [t(texts.to), toText && side(toText, to)],
          ]}
        />
        {processLog.length > 0 && (
          <div className={styles.process}>
            {texts.process && <h2 className={styles.label}>{t(texts.process)}</h2>}
            <StatusSteps
              steps={processLog.map(({ date, toStatus, toStatusName }) => ({
                title: toStatusName ? message(toStatusName) : t('transaction_status_name_undefined'),
                message: date && formatDate(date, date.getFullYear() === new Date().getFullYear() ? 'timeAndDay' : 'timeDayAndYear'),
                status: overviewStatus({ type, status: toStatus }, isFresh).look,
              }))}
            />
          </div>
        )}
        <Facts rows={[[t('transaction_overview_case_number_field'), number]]} />
        {isEmpty && <p className={styles.empty}>{t('transaction_overview_no_information_title')}</p>}
      </section>
    </>
  );
}
