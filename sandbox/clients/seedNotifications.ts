import type { Notification } from './state';

const hour = 3_600_000;

const alex = [
  { source: 'Deposit', content: '200.00 USD has arrived on account 500001.' },
  { source: 'Trading', content: 'Take profit: your EURUSD trade on account 700001 was closed.' },
  { source: 'Withdrawal', content: 'Your withdrawal of 120.00 USD from account 500001 was paid.' },
  { source: 'Transfer', content: '75.00 USD has arrived on account 500001.' },
  { source: 'Trading', content: 'Your buy limit order XAUUSD on account 700001 was filled.' },
];

const welcome = { source: 'Welcome', content: 'Welcome to QRV. Messages about your money and trades arrive here.' };
const verification = { source: 'Verification', content: 'Your profile is verified.' };

const others: readonly { clientId: string; unread: number; entries: readonly { source: string; content: string }[] }[] = [
  { clientId: '22222222-2222-4222-8222-222222222222', unread: 1, entries: [welcome] },
  {
    clientId: '33333333-3333-4333-8333-333333333333',
    unread: 2,
    entries: [{ source: 'Verification', content: 'Please send your documents to verify your profile.' }, welcome],
  },
  {
    clientId: '44444444-4444-4444-8444-444444444444',
    unread: 0,
    entries: [
      { source: 'Withdrawal', content: 'Your withdrawal of 120.00 USD from account 500004 was paid.' },
      { source: 'Deposit', content: '200.00 USD has arrived on account 500004.' },
      { source: 'Margin call', content: 'Margin call on account 500006. Add money or close trades.' },
      verification,
      welcome,
    ],
  },
];

/** Newest first, 8 hours apart. */
export function seedNotifications(now: number): Notification[] {
  const lists = [
    {
      clientId: '11111111-1111-4111-8111-111111111111',
      unread: 3,
      entries: [...Array.from({ length: 43 }, (_, i) => alex[i % alex.length] ?? welcome), verification, welcome],
    },
    ...others,
  ];
  let number = 0;
  return lists.flatMap(({ clientId, unread, entries }) =>
    entries.map((entry, i) => ({ id: `n-${++number}`, clientId, date: now - (8 * i + 1) * hour, ...entry, read: i >= unread })),
  );
}
