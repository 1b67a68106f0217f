import { generateVAPIDKeys } from 'web-push';
import type { Market } from '../market/market';
import { seedMovements } from './seedMovements';
import { seedNotifications } from './seedNotifications';
import type { Client, State } from './state';

const day = 86_400_000;

/** The test clients, with dates relative to today. */
export function seedState(now: number, market: Market): State {
  const today = Math.floor(now / day) * day;
  return {
    clients: seedClients(today),
    sessions: [],
    deviceTokens: {},
    codes: [],
    leads: [],
    movements: seedMovements(market),
    notifications: seedNotifications(now),
    inspections: [],
    identityTokens: [],
    devices: [],
    pushTokens: [],
    pushKeys: generateVAPIDKeys(),
    accountSettings: {},
    configuration: {},
    steps: [],
    outcomes: {},
    counters: { movement: 100, wallet: 2, avatar: 1, notification: 53 },
  };
}

function seedClients(today: number): Client[] {
  const common = {
    password: 'Secret123',
    phoneCode: '44',
    countryId: 826,
    residenceCountryId: 826,
    citizenshipCountryId: 826,
    isSigned: true,
    statusNumber: 0,
    bankCardStatus: 0,
    inspectionType: 0,
    avatarId: null,
    wallet: null,
    interest: false,
    deletionRequested: false,
    livenessFailed: false,
  };
  // A new object for each client, because the lists and maps are mutated.
  const empty = (): Pick<Client, 'destinations' | 'documents' | 'opened'> => ({ destinations: [], documents: [], opened: {} });
  return [
    {
      ...common,
      ...empty(),
      id: '11111111-1111-4111-8111-111111111111',
      email: 'alex@example.com',
      phone: '7700900123',
      firstName: 'Alex',
      lastName: 'Morgan',
      statusNumber: 2,
      bankCardStatus: 2,
      registered: today - 80 * day + 8.5 * 3_600_000,
      avatarId: 'avatar-1',
      wallet: '320.00',
      destinations: ['bank', 'skrill', 'neteller'],
      interest: true,
    },
    {
      ...common,
      ...empty(),
      id: '22222222-2222-4222-8222-222222222222',
      email: 'nina@example.com',
      phone: '7700900124',
      firstName: 'Nina',
      lastName: 'Park',
      isSigned: false,
      inspectionType: 1,
      registered: today - day,
    },
    {
      ...common,
      ...empty(),
      id: '33333333-3333-4333-8333-333333333333',
      email: 'omar@example.com',
      phone: '7700900125',
      firstName: 'Omar',
      lastName: 'Silva',
      registered: today - 80 * day,
    },
    {
      ...common,
      ...empty(),
      id: '44444444-4444-4444-8444-444444444444',
      email: 'lena@example.com',
      phone: '7700900126',
      firstName: 'Lena',
      lastName: 'Fischer',
      statusNumber: 2,
      bankCardStatus: 2,
      registered: today - 80 * day,
      wallet: '50.00',
      destinations: ['bank'],
    },
    {
      ...common,
      ...empty(),
      id: '55555555-5555-4555-8555-555555555555',
      email: 'jonas@example.com',
      phone: '7700900127',
      firstName: 'Jonas',
      lastName: 'Weber',
      statusNumber: 2,
      bankCardStatus: 2,
      registered: today - 80 * day,
      wallet: '40.00',
      destinations: ['bank'],
    },
  ];
}
