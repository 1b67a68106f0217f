import { type LogCategory, logCategories } from '../log/logCategories';
import { boolean, type Codec, inPath, inQuery, integer, month, oneOf, RouteFailure, route, text, withDefault } from './route';

/** Stands in addresses while no trading account is active. */
export const noAccount = 'NO_ACCOUNT';

const kebab = (name: string): string => name.replace(/[A-Z]+/g, (capitals) => `-${capitals.toLowerCase()}`);

const provider = oneOf('phone', 'email');
const behavior = oneOf('standard', 'change-pin-code', 'set-biometrics');
const accountId = inPath(text);

/** Log category of a page that several flows share. */
const logCategory: Codec<LogCategory> = {
  read: (value) => {
    const category = logCategories.find((each) => kebab(each) === value);
    if (category) return category;
    throw new RouteFailure(`"${value}" is unknown here`);
  },
  write: kebab,
};

/** Links from outside may have any value. */
const loginType: Codec<'phone' | 'email'> = { read: (value) => (value === 'email' ? value : 'phone'), write: provider.write };

const codeRequest = {
  confirmationCodeProvider: inPath(provider),
  initialCountryIso: inQuery('initial-country-iso', text),
  initialPhone: inQuery('initial-phone', text),
  initialEmail: inQuery('initial-email', text),
};

const newTransfer = {
  transferToAccountType: withDefault('transfer-to-account-type', oneOf('my', 'others'), 'my'),
  destinationAccountId: inQuery('destination-account-id', text),
};

/** All addresses of the app. To add a page, add its address here and its entry in `app/router/pages.ts`. */
export const routes = {
  registration: route('/registration'),
  registrationCode: route('/registration/verification-code'),
  registrationName: route('/registration/enter-name'),
  registrationPassword: route('/registration/enter-password'),
  legacyRegistration: route('/registration_legacy'),
  splash: route('/splash'),
  start: route('/start'),
  login: route('/login', {
    loginType: withDefault('login-type', loginType, 'phone'),
    phone: inQuery('phone', text),
    email: inQuery('email', text),
    countryOfResidence: inQuery('country-of-residence', text),
  }),
  accessCodeSetup: route('/access-code-setup', {
    behavior: withDefault('behavior', behavior, 'standard'),
    requestedBiometricsSetEnable: inQuery('requested-biometrics-set-enable', boolean),
  }),
  accessCode: route('/access-code', { behavior: withDefault('behavior', behavior, 'standard') }),
  accessCodeConfirmation: route('/access-code-confirmation', {
    behavior: withDefault('behavior', behavior, 'change-pin-code'),
    requestedBiometricsSetEnable: inQuery('requested-biometrics-set-enable', boolean),
  }),
  accessCodeSetupSuccess: route('/access-code-setup-success', { behavior: withDefault('behavior', behavior, 'change-pin-code') }),
  preload: route('/'),
  tradingAccounts: route('/trading-accounts', {
    highlightAccountId: inQuery('highlight-account-id', text),
    highlightTradingEventType: inQuery('highlight-trading-event-type', text),
  }),
  accountDetails: route('/trading-accounts/:accountId/details', { accountId }),
  deposits: route('/trading-accounts/:accountId/deposits', { accountId }),
  newDeposit: route('/trading-accounts/:accountId/deposits/:gateWayId/new', {
    accountId,
    gateWayId: inPath(integer),
    gateWayName: inQuery('gate-way-name', text),
  }),
  withdraws: route('/trading-accounts/:accountId/withdraws', { accountId }),
  newWithdraw: route('/trading-accounts/:accountId/withdraws/:withdrawId/new', { accountId, withdrawId: inPath(text) }),
  transfers: route('/trading-accounts/:accountId/transfers', { accountId }),
  newTransferFrom: route('/trading-accounts/:accountId/transfers/new-transfer', { accountId, ...newTransfer }),
  newTransfer: route('/trading-accounts/new-transfer', newTransfer),
  historyActivities: route('/trading-accounts/:accountId/history-activities', {
    accountId,
    transactionType: withDefault('transaction-type', text, 'all'),
    month: inQuery('month', month),
  }),
  datePicker: route('/trading-accounts/date-picker'),
  transactionOverview: route('/trading-accounts/:accountId/transaction-overview/:transactionId', {
    accountId,
    transactionId: inPath(text),
    logPath: withDefault('log-path', logCategory, 'flowProfile'),
    enableBackButton: inQuery('enable-back-button', boolean),
    showOpenTransition: withDefault('show-open-transition', boolean, true, true),
    pathToPopUntilOnConfirm: inQuery('path-to-pop-until-on-confirm', text),
  }),
  realAccount: route('/trading-accounts/real-account', { inReg: inQuery('in-reg', boolean) }),
  newAccount: route('/trading-accounts/:serverType/new-account', {
    serverType: inPath(oneOf('demo', 'live')),
    inReg: inQuery('in-reg', boolean),
  }),
  userVerify: route('/trading-accounts/user-verify/:flow', { flow: inPath(oneOf('kyc', 'payment')) }),
  insights: route('/insights', { categoryId: inQuery('category-id', integer) }),
  article: route('/insights/articles/:postId', {
    postId: inPath(integer),
    url: inQuery('url', text),
    postType: inQuery('post-type', text),
  }),
  portfolio: route('/:accountId/portfolio', {
    accountId,
    portfolioPageType: withDefault('portfolio-page-type', oneOf('trades', 'orders', 'history'), 'trades'),
    symbolToShow: inQuery('symbol-to-show', text),
  }),
  orderEdit: route('/:accountId/portfolio/:orderId/edit', { accountId, orderId: inPath(integer) }),
  tradeOverview: route('/:accountId/portfolio/history/:orderId', { accountId, orderId: inPath(integer) }),
  shareTrade: route('/:accountId/portfolio/history/:orderId/share-trade/:symbolName', {
    accountId,
    orderId: inPath(integer),
    symbolName: inPath(text),
  }),
  markets: route('/:accountId/markets', { accountId }),
  terminal: route('/:accountId/markets/:symbolName', { accountId, symbolName: inPath(text) }),
  tradeDisabled: route('/trade-disabled'),
  changeLanguage: route('/change-language'),
  profileDetails: route('/profile-details'),
  deleteProfile: route('/profile-details/delete'),
  profileDeleted: route('/profile-details/delete-success'),
  browser: route('/browser/:initialUrl', {
    initialUrl: inPath(text),
    faultUrl: withDefault('fault-url', text, ''),
    successUrl: withDefault('success-url', text, ''),
    goBackProps: withDefault('go-back-props', boolean, false),
  }),
  resetPassword: route('/reset-password/:confirmationCodeProvider', codeRequest),
  changePassword: route('/change-password/:confirmationCodeProvider', codeRequest),
  newPassword: route('/new-password/:passwordChangeFlow', {
    passwordChangeFlow: inPath(oneOf('password-reset', 'password-change')),
    confirmationCodeProvider: withDefault('confirmation-code-provider', provider, 'phone'),
    confirmationMethodValue: inQuery('confirmation-method-value', text),
    phoneCountryId: inQuery('phone-country-id', integer),
  }),
  interest: route('/interest'),
  userVerificationSuccess: route('/user-verification-success'),
  error: route('/error'),
  update: route('/update', {
    from: inQuery('from', text),
    currentVersion: inQuery('current-version', text),
    availableVersion: inQuery('available-version', text),
  }),
  chat: route('/chat'),
} as const;

export type RouteName = keyof typeof routes;
