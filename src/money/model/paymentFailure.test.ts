import { expect, it } from 'vitest';
import { readCatalogue } from '../../../scripts/catalogues';
import { HttpsException, NetworkUnavailableFailure } from '../../backend/http/failures';
import { readServerError } from '../../backend/http/serverError';
import { noInternet } from '../../core/failures';
import { Texts } from '../../l10n/texts';
import type { Payment } from './payment';
import { paymentFailure } from './paymentFailure';

const payment = { name: 'Withdrawal of 33 USD to Bank' } as Payment;
const answered = (status: number, key = '') =>
  new HttpsException({ status, serverError: readServerError({ traceId: 't-1', message: 'No.', messageLocalization: { key } }) });
const offline = Object.assign(new NetworkUnavailableFailure(), { l10n: noInternet });
const refused = 'Withdrawal of 33 USD to Bank: not carried out.';

it.each([
  ['refuses it', 'refused', answered(403), refused],
  ['refuses it with a reason', 'refused', answered(400, 'validation_error_invalid_amount'), `${refused} Invalid amount.`],
  ['cannot be reached', 'refused', offline, refused],
  ['is down', 'unclear', answered(503), 'Service currently unavailable. \nPlease try again later.'],
  ['fails', 'unclear', answered(500), 'Service currently unavailable. \nPlease try again later.'],
] as const)('says whether money has moved when the broker %s', async (_, state, failure, text) => {
  const texts = new Texts({ fetchCatalogue: async (name) => readCatalogue(name), brand: 'qrv', settings: {} });
  await texts.use({ language: 'en' });
  expect(texts.message(paymentFailure({ payment, state, failure }).l10n).trim()).toBe(text);
});
