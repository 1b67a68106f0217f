import type { FailureParts } from '../http/failure';

/**
 * Everything the sandbox stores apart from the market, as plain JSON so that it can be saved to a file. Amounts are decimal
 * strings, times milliseconds.
 */
export interface State {
  clients: Client[];
  sessions: Session[];
  deviceTokens: Record<string, number>;
  codes: Code[];
  leads: Lead[];
  movements: Movement[];
  notifications: Notification[];
  inspections: Inspection[];
  identityTokens: IdentityToken[];
  devices: Device[];
  pushTokens: PushToken[];
  /** Browsers accept messages only from the owner of these. */
  pushKeys: { readonly publicKey: string; readonly privateKey: string };
  accountSettings: Record<string, Record<string, string>>;
  configuration: Record<string, unknown>;
  steps: Step[];
  /** Responses to the changing calls of the last day, by client and `Request-ID`. */
  outcomes: Record<string, Outcome>;
  counters: Record<string, number>;
}

/** The response to a duplicate of a call. */
export interface Outcome {
  readonly at: number;
  readonly answer?: object | string;
  readonly refusal?: FailureParts;
}

export interface Client {
  readonly id: string;
  email: string;
  phone: string;
  phoneCode: string;
  firstName: string;
  lastName: string;
  password: string;
  countryId: number;
  residenceCountryId: number | null;
  citizenshipCountryId: number | null;
  isSigned: boolean;
  statusNumber: number;
  bankCardStatus: number;
  inspectionType: number;
  readonly registered: number;
  readonly avatarId: string | null;
  wallet: string | null;
  destinations: string[];
  /** Whether the interest programme has data for this client. */
  readonly interest: boolean;
  deletionRequested: boolean;
  livenessFailed: boolean;
  documents: StoredDocument[];
  /** Latest choice on any device; new devices start with it. */
  settings?: Record<string, string>;
  /** When the newest account of each kind was opened. */
  opened: { demo?: number; live?: number };
}

export interface StoredDocument {
  readonly id: string;
  readonly categoryId: number;
  readonly typeId: number;
  readonly files: readonly { readonly id: string; readonly name: string; readonly content: string }[];
  /** The bank account behind a bank card. */
  readonly bank?: { readonly name: string; readonly number: string };
}

/** One sign-in with its tokens. */
export interface Session {
  readonly id: string;
  readonly clientId: string;
  readonly serialNumber?: string | undefined;
  /** Access tokens with their expiry. */
  access: Record<string, number>;
  /** The latest refresh token. As long as its pair is unused, also the one before it. */
  refresh: { readonly token: string; readonly expires: number }[];
  /** Access token of the latest pair, until one of its tokens is used. */
  unused?: string | undefined;
  /** None of its tokens was used yet. */
  isNew?: boolean;
  /** Its tokens are refused, but still identify the client whose repeated call gets its first response. */
  isEnded?: boolean;
}

export interface Code {
  readonly time: number;
  readonly receiver: string;
  readonly purpose: 'sign-up' | 'new password';
  readonly code: string;
  used: boolean;
  wrongAttempts: number;
}

export interface Lead {
  readonly id: string;
  /** With its country code, in digits. */
  readonly phone: string;
  readonly email: string;
  /** The code that verified the phone. */
  verifiedCode?: string;
}

/** One money movement as it appears in one account's history. */
export interface Movement {
  readonly id: string;
  readonly clientId: string;
  /** Empty for a movement of the e-wallet alone. */
  readonly accountNumber: string;
  readonly date: number;
  readonly type: number;
  readonly subType: number;
  readonly title: string;
  /** Amount paid or requested, in the payment's currency. */
  readonly amount: string;
  readonly currency: string;
  /** Change of the account's balance, in the account's unit. */
  readonly accountAmount: string;
  /** Change of the client's e-wallet balance. */
  readonly walletAmount?: string;
  /** The matching record of a transfer between accounts. */
  readonly twin?: string;
  readonly from: string;
  readonly fromText: string;
  readonly to: string;
  readonly toText: string;
  status: number;
  /** Whether the account's balance includes this movement. */
  booked: boolean;
  log: { readonly date: number; readonly from: number; readonly to: number }[];
  readonly successUrl?: string;
  readonly faultUrl?: string;
}

export interface Notification {
  readonly id: string;
  readonly clientId: string;
  readonly date: number;
  readonly source: string;
  readonly content: string;
  read: boolean;
}

/** An identity check of a client, or a liveness check before a deposit. */
export interface Inspection {
  readonly id: string;
  readonly clientId: string;
  readonly kind: 'account' | 'selfie';
  /** Data that the client returns unchanged to start the check. */
  readonly signed: object;
  /** 0 created, 1 passed, 2 failed. */
  status: 0 | 1 | 2;
  readonly deposit?: DepositOrder;
  /** The deposit created after the check passed. */
  transactionId?: string;
}

/** Opens the screen of one inspection. */
export interface IdentityToken {
  readonly token: string;
  readonly inspectionId: string;
  readonly expires: number;
}

export interface DepositOrder {
  readonly accountNumber: string;
  readonly title: string;
  readonly amount: string;
  readonly currency: string;
  readonly accountAmount: string;
  readonly successUrl: string;
  readonly faultUrl: string;
  readonly origin: string;
}

export interface Device {
  readonly serialNumber: string;
  settings: Record<string, string>;
  properties: Record<string, string>;
  /** The client whose pushes this device receives. */
  clientId?: string | undefined;
  /** The session that has linked them, and whose end separates them. */
  sessionId?: string | undefined;
}

export interface PushToken {
  readonly serialNumber: string;
  readonly token: string;
  /** False = only messages for everyone are shown. */
  enabled: boolean;
  dropped: boolean;
  /** Where its browser receives messages while the app is closed. */
  subscription?: { readonly endpoint: string; readonly keys: { readonly p256dh: string; readonly auth: string } };
}

/** A scheduled event. */
export type Step =
  | { readonly at: number; readonly kind: 'movement'; readonly id: string; readonly status: number }
  | {
      readonly at: number;
      readonly kind: 'client';
      readonly id: string;
      readonly field: 'statusNumber' | 'bankCardStatus';
      readonly status: number;
    };
