import type { ComponentType } from 'react';
import type { L10NMessage } from '../../core/failures';
import { type RouteName, routes } from '../../core/routing/routes';
import { linkedContact } from '../../session/password/linkedContact';
import type { ConfirmationCodeProvider } from '../../session/password/passwordRequests';
import { type PasswordChangeFlow, sentCode } from '../../session/password/sentCode';
import type { GuardName } from './guards';

// Pages declare their own parameter types; `routes` checks them at run time.
// biome-ignore lint/suspicious/noExplicitAny: one table for pages of many kinds of parameters
type Page = ComponentType<any>;

export interface PageEntry {
  readonly load: () => Promise<Page>;
  /** Shown if the code cannot be loaded, in place of an error. */
  readonly failureText?: (params: Readonly<Record<string, unknown>>) => L10NMessage | undefined;
  /** The tabs stay in view. Other pages cover the whole screen. */
  readonly inHome?: boolean;
  /** A trading page: it shows the account of its URL, or why that one cannot be used. */
  readonly ofAccount?: boolean;
  /** Needs the user's record, and loads it if it is missing. */
  readonly ofUser?: boolean | ((params: Readonly<Record<string, unknown>>) => boolean);
  /** Uses the fast transition, also on `replace`. `show-open-transition=false` in the address disables it. */
  readonly isSwift?: boolean;
  /** Checked in this order; the first one with a result wins. */
  readonly guards?: readonly GuardName[];
  /**
   * For pages that need an object from the previous page: where to go if it is missing, after a reload or with a typed
   * address. Otherwise they would report something that never happened.
   */
  readonly alone?: (params: Readonly<Record<string, unknown>>) => string | undefined;
}

const profile = () => routes.profileDetails.location();

const signedIn = ['update', 'signedIn'] as const;

const withTabs = (load: PageEntry['load']): PageEntry => ({ load, inHome: true, guards: signedIn });
const fullScreen = (load: PageEntry['load']): PageEntry => ({ load, guards: signedIn });
const aboutUser = (load: PageEntry['load']): PageEntry => ({ load, guards: signedIn, ofUser: true });

export const pages: Readonly<Record<RouteName, PageEntry>> = {
  splash: { load: () => import('../entrance/SplashPage').then((module) => module.SplashPage) },
  start: { load: () => import('../entrance/StartPage').then((module) => module.StartPage), guards: ['signedOut'] },
  preload: { load: () => import('../entrance/PreloadPage').then((module) => module.PreloadPage), guards: signedIn },

  login: { load: () => import('../../session/login/LoginPage').then((module) => module.LoginPage), guards: ['signedOut'] },
  accessCodeSetup: {
    load: () => import('../../session/accessCode/AccessCodeSetupPage').then((module) => module.AccessCodeSetupPage),
    guards: ['accessCodeSetup'],
  },
  accessCode: {
    load: () => import('../../session/accessCode/AccessCodePage').then((module) => module.AccessCodePage),
    // Before the code is typed: an update asks for it again.
    guards: ['update', 'accessCode'],
  },
  accessCodeConfirmation: {
    load: () => import('../../session/accessCode/AccessCodePage').then((module) => module.AccessCodeConfirmationPage),
    guards: signedIn,
  },
  accessCodeSetupSuccess: {
    load: () => import('../../session/accessCode/AccessCodeSuccessPage').then((module) => module.AccessCodeSuccessPage),
    guards: signedIn,
    alone: profile,
    isSwift: true,
  },
  resetPassword: {
    load: () => import('../../session/password/RequestCodePage').then((module) => module.RequestCodePage),
    guards: ['signedOut'],
  },
  changePassword: aboutUser(() => import('../../session/password/RequestCodePage').then((module) => module.ChangePasswordPage)),
  newPassword: {
    load: () => import('../../session/password/NewPasswordPage').then((module) => module.NewPasswordPage),
    guards: ['newPassword'],
    // Names the contacts that the code was sent to.
    ofUser: ({ passwordChangeFlow }) => passwordChangeFlow === 'password-change',
    alone: ({ passwordChangeFlow, confirmationCodeProvider, confirmationMethodValue }) => {
      if (sentCode.read(passwordChangeFlow as PasswordChangeFlow)) return undefined;
      if (passwordChangeFlow === 'password-change') return routes.changePassword.location({ confirmationCodeProvider: 'phone' });
      const provider = confirmationCodeProvider as ConfirmationCodeProvider;
      const contact = linkedContact(provider, confirmationMethodValue as string | undefined);
      return contact === undefined ? routes.resetPassword.location({ confirmationCodeProvider: provider }) : undefined;
    },
  },

  markets: {
    load: () => import('../../trading/markets/MarketsPage').then((module) => module.MarketsPage),
    inHome: true,
    ofAccount: true,
    guards: ['account', ...signedIn, 'tradeDisabled'],
  },
  terminal: {
    load: () => import('../../trading/instrument/InstrumentPage').then((module) => module.InstrumentPage),
    inHome: true,
    ofAccount: true,
    guards: ['account', ...signedIn, 'tradeDisabled'],
  },
  tradeDisabled: {
    load: () => import('../home/TradeDisabledPage').then((module) => module.TradeDisabledPage),
    inHome: true,
    guards: [...signedIn, 'tradeEnabled'],
  },
  portfolio: {
    load: () => import('../../trading/portfolio/PortfolioPage').then((module) => module.PortfolioPage),
    inHome: true,
    ofAccount: true,
    guards: ['account', ...signedIn],
  },
  orderEdit: {
    load: () => import('../../trading/orders/OrderDetailsPage').then((module) => module.OrderDetailsPage),
    inHome: true,
    ofAccount: true,
    guards: ['account', ...signedIn],
  },
  tradeOverview: {
    load: () => import('../../trading/portfolio/TradeOverviewPage').then((module) => module.TradeOverviewPage),
    inHome: true,
    ofAccount: true,
    guards: ['account', ...signedIn],
  },
  shareTrade: {
    load: () => import('../../trading/portfolio/ShareTradePage').then((module) => module.ShareTradePage),
    ofAccount: true,
    guards: ['account', ...signedIn],
  },

  tradingAccounts: withTabs(() => import('../profileTab/TradingAccountsPage').then((module) => module.TradingAccountsPage)),
  accountDetails: fullScreen(() => import('../profileTab/AccountDetails').then((module) => module.AccountDetails)),
  newAccount: fullScreen(() => import('../../accounts/opening/NewAccountPage').then((module) => module.NewAccountPage)),
  realAccount: fullScreen(() => import('../../verification/application/RealAccountPage').then((module) => module.RealAccountPage)),
  userVerify: aboutUser(() => import('../../verification/documents/UserVerifyPage').then((module) => module.UserVerifyPage)),
  userVerificationSuccess: {
    load: () => import('../../verification/documents/UploadSuccessPage').then((module) => module.UploadSuccessPage),
    guards: signedIn,
    alone: profile,
    isSwift: true,
  },

  deposits: aboutUser(() => import('../../money/deposits/DepositsPage').then((module) => module.DepositsPage)),
  newDeposit: aboutUser(() => import('../../money/deposits/NewDepositPage').then((module) => module.NewDepositPage)),
  withdraws: fullScreen(() => import('../../money/withdrawals/WithdrawalsPage').then((module) => module.WithdrawalsPage)),
  newWithdraw: fullScreen(() => import('../../money/withdrawals/WithdrawalPage').then((module) => module.WithdrawalPage)),
  transfers: fullScreen(() => import('../../money/transfers/TransfersPage').then((module) => module.TransfersPage)),
  newTransferFrom: fullScreen(() => import('../../money/transfers/TransferPage').then((module) => module.TransferPage)),
  newTransfer: fullScreen(() => import('../../money/transfers/WalletTransferPage').then((module) => module.WalletTransferPage)),
  historyActivities: fullScreen(() => import('../../money/history/HistoryPage').then((module) => module.HistoryPage)),
  datePicker: {
    load: () => import('../../money/history/HistoryPage').then((module) => module.HistoryPage),
    guards: [...signedIn, 'ofHistory'],
  },
  transactionOverview: {
    load: () => import('../../money/history/TransactionOverviewPage').then((module) => module.TransactionOverviewPage),
    // Right after a payment.
    failureText: ({ enableBackButton }) =>
      enableBackButton === false ? { l10NKey: 'payment_status_unknown', defaultValue: '' } : undefined,
    guards: signedIn,
    isSwift: true,
  },

  insights: withTabs(() => import('../../news/list/InsightsPage').then((module) => module.InsightsPage)),
  article: withTabs(() => import('../../news/article/ArticlePage').then((module) => module.ArticlePage)),
  interest: aboutUser(() => import('../../interest/programme/InterestPage').then((module) => module.InterestPage)),

  profileDetails: withTabs(() => import('../../profile/details/ProfileDetailsPage').then((module) => module.ProfileDetailsPage)),
  deleteProfile: aboutUser(() => import('../../profile/deletion/AccountDeletionPage').then((module) => module.AccountDeletionPage)),
  profileDeleted: {
    load: () => import('../../profile/deletion/DeletionSuccessPage').then((module) => module.DeletionSuccessPage),
    guards: signedIn,
    alone: profile,
    isSwift: true,
  },

  registration: {
    load: () => import('../../session/registration/ContactsPage').then((module) => module.ContactsPage),
    guards: ['signedOut', 'registrationFlow'],
  },
  registrationCode: {
    load: () => import('../../session/registration/CodePage').then((module) => module.CodePage),
    guards: ['signedOut', 'codeSent'],
  },
  registrationName: {
    load: () => import('../../session/registration/NamePage').then((module) => module.NamePage),
    guards: ['signedOut', 'codeAccepted'],
    isSwift: true,
  },
  registrationPassword: {
    load: () => import('../../session/registration/PasswordPage').then((module) => module.PasswordPage),
    guards: ['signedOut', 'nameGiven'],
  },
  legacyRegistration: {
    load: () => import('../../session/registration/legacy/LegacyRegistrationPage').then((module) => module.LegacyRegistrationPage),
    guards: ['signedOut'],
  },

  changeLanguage: { load: () => import('../../profile/settings/LanguagePage').then((module) => module.LanguagePage) },
  browser: { load: () => import('../browser/BrowserPage').then((module) => module.BrowserPage), guards: ['ownSite'] },
  chat: { load: () => import('../../profile/support/ChatPage').then((module) => module.ChatPage) },
  error: { load: () => import('../error/ErrorPage').then((module) => module.ErrorPage), alone: () => routes.preload.location() },
  update: { load: () => import('../update/UpdatePage').then((module) => module.UpdatePage), guards: ['newerVersion'] },
};
