import { AppException, noAnswer, serviceUnavailable } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import { CallFailure } from './callFailure';
import type { Call, Interceptor } from './chain';
import { type CallTrace, HttpsException, type HttpsFailureOptions, ResponseTransformException } from './failures';
import { refusalOf } from './refusals';
import { readServerError } from './serverError';
import { tokenClaims } from './tokenClaims';

/** Claims that may be logged. In the token of a device, `sub` is its secret number. */
const openClaims = [
  'exp',
  'aud',
  'client_id',
  'role',
  'http://schemas.microsoft.com/ws/2008/06/identity/claims/role',
  'scope',
  'caccountid',
];

/** Tags under which support finds refusals, by their name or area. */
const tags: Partial<Record<string, string>> = {
  RefreshTokenException: 'AuthenticationTokenErrorInterceptor',
  UnavailableForLegalReasonsException: 'CommonRestErrorInterceptor',
  auth: 'AuthenticationErrorInterceptor',
  leads: 'LeadsErrorInterceptor',
  news: 'NewsErrorInterceptor',
  notifications: 'NotificationsErrorInterceptor',
  payments: 'PaymentsErrorInterceptor',
  personal: 'PersonalErrorInterceptor',
  'trading-accounts': 'TradingAccountsErrorInterceptor',
};

const traceOf = ({ url, headers }: Call): CallTrace => ({
  url,
  requestId: headers.get('Request-ID') ?? '',
  claims: Object.fromEntries(Object.entries(tokenClaims(headers.get('Authorization') ?? '')).filter(([name]) => openClaims.includes(name))),
});

/** Converts every failure into one that screens can show and tell apart. */
export const mapErrors = (log: Logger): Interceptor => ({
  onFailure(failure, call) {
    if (failure instanceof AppException) throw failure;
    const trace = traceOf(call);
    if (!(failure instanceof CallFailure)) throw new HttpsException({ cause: failure, trace });
    const status = failure.reply?.status;
    if (failure.kind === 'unreadable') throw new ResponseTransformException({ status, cause: failure, trace });
    if (failure.kind === 'foreign') throw new ResponseTransformException({ status, cause: failure, trace, message: serviceUnavailable });
    const options: HttpsFailureOptions = {
      status,
      cause: failure,
      trace,
      serverError: readServerError(failure.reply?.data),
      ...(!failure.reply && { message: noAnswer }),
    };
    const refusal = refusalOf(call.request.refusals, options);
    const mapped = refusal ?? new HttpsException(options);
    log.info(`reject - ${mapped.name}`, tags[mapped.name] ?? (refusal && tags[call.request.area]) ?? 'CommonRestErrorInterceptor');
    throw mapped;
  },
});
