import { memo, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import type { TradingAccount } from '../../accounts/model/account';
import { useValue } from '../../core/state/useHolder';
import { Button } from '../../design/controls/Button';
import { EmptyView } from '../../design/feedback/EmptyView';
import { StateView } from '../../design/feedback/StateView';
import { useTexts } from '../../l10n/useTexts';
import type { TransactionRecord } from '../model/transaction';
import { type KnownTransactions, pageSize, type TransactionList } from '../model/transactionList';
import { TransactionRow } from '../pieces/TransactionRow';
import { TransactionRowSkeleton } from '../pieces/TransactionRowSkeleton';
import styles from './HistoryList.module.css';
import { HistorySkeleton } from './HistorySkeleton';
import { type HistoryMonth, headingHeight, historyMonths, rowsBetween, usualRowHeight } from './historyMonths';
import { MonthHeading } from './MonthHeading';

interface Look {
  readonly account: TradingAccount;
  readonly onOpen: (transaction: TransactionRecord) => void;
  /** Shows only this month. */
  readonly month: Date | undefined;
  readonly onMonth: (month: Date) => void;
}

interface Props extends Look {
  readonly list: TransactionList;
  readonly onLoad: (event: { readonly type: 'Load' | 'ReloadErrorEvent'; readonly list: TransactionList }) => unknown;
}

/** The money history by month, with infinite scrolling. */
export function HistoryList({ list, onLoad, ...look }: Props) {
  const { t } = useTexts();
  const state = useValue(list.states);
  useEffect(() => void onLoad({ type: 'Load', list }), [list, onLoad]);
  const isBlank = !state.data?.transactions.length;
  return (
    <>
      {isBlank && look.month && <MonthHeading month={look.month} isOnly onPress={look.onMonth} />}
      <StateView
        state={state}
        loading={<HistorySkeleton hasHeading={!look.month} />}
        onRetry={() => onLoad({ type: 'ReloadErrorEvent', list })}
      >
        {(known) =>
          isBlank ? (
            <EmptyView icon="history" text={t('history_activities_no_transactions_message')} />
          ) : (
            <Months list={list} known={known} {...look} />
          )
        }
      </StateView>
    </>
  );
}

/** Rows rendered beyond the screen, enough for fast scrolling. */
const ahead = 8;

type Rows = readonly [first: number, last: number];

function Months({ list, known, ...look }: Omit<Props, 'onLoad'> & { readonly known: KnownTransactions }) {
  const { t } = useTexts();
  const months = useMemo(() => historyMonths(known.transactions), [known.transactions]);
  const box = useRef<HTMLDivElement>(null);
  const [[first, last], setRows] = useState<Rows>([0, ahead]);
  const [rowHeight, setRowHeight] = useState(usualRowHeight);

  useLayoutEffect(() => {
    const find = (): void => {
      const top = box.current?.getBoundingClientRect().top ?? 0;
      const height = box.current?.querySelector<HTMLElement>(`.${styles.card} > button`)?.offsetHeight || usualRowHeight;
      setRowHeight(height);
      const [from, to] = rowsBetween(months, -top, innerHeight - top, height);
      list.setVisibleRows(from, to + pageSize);
      // In steps of six, so that not every row causes a render.
      const [start, end] = [from - (from % 6), to + 6 - (to % 6)];
      setRows((rows) => (rows[0] === start && rows[1] === end ? rows : [start, end]));
    };
    find();
    const options = { capture: true, passive: true };
    addEventListener('scroll', find, options);
    addEventListener('resize', find);
    return () => {
      removeEventListener('scroll', find, options);
      removeEventListener('resize', find);
    };
  }, [list, months]);

  return (
    <div ref={box}>
      {months.map((month) => {
        const end = month.transactions.length;
        const from = Math.min(end, Math.max(0, first - ahead - month.start));
        const to = Math.min(end, Math.max(from, last + ahead - month.start));
        return <Month key={month.date.getTime()} of={month} from={from} to={to} rowHeight={rowHeight} {...look} />;
      })}
      {known.isCutOff ? (
        <div className={styles.more}>
          <Button variant="text" icon="refresh" onPress={list.goOn}>
            {t('error_load_again')}
          </Button>
        </div>
      ) : (
        known.older > 0 && <TransactionRowSkeleton />
      )}
    </div>
  );
}

interface MonthProps extends Look {
  readonly of: HistoryMonth;
  /** The range of rows to render. All others only reserve their space. */
  readonly from: number;
  readonly to: number;
  readonly rowHeight: number;
}

const Month = memo(function Month({ of: { date, transactions }, from, to, rowHeight, account, onOpen, month, onMonth }: MonthProps) {
  const height = transactions.length * rowHeight;
  return (
    <section style={{ height: headingHeight + height }}>
      {to > from && (
        <>
          <MonthHeading month={date} isOnly={month !== undefined} onPress={onMonth} />
          <div className={styles.card} style={{ height, paddingBlockStart: from * rowHeight }}>
            {transactions.slice(from, to).map((transaction) => (
              <TransactionRow key={transaction.id} transaction={transaction} account={account} onOpen={onOpen} />
            ))}
          </div>
        </>
      )}
    </section>
  );
});
