import { expect, it } from 'vitest';
import { HttpsException, NetworkUnavailableFailure } from '../../backend/http/failures';
import { UnknownFailure } from '../../core/failures';
import { Logger } from '../../core/log/logger';
import { WrongPasswordException } from '../../session/model/sessionFailures';
import { type ErrorReport, ErrorReports } from './errorReports';

it('reports unexpected errors without secrets, and samples frequent ones at 25 %', () => {
  const sent: ErrorReport[] = [];
  const chances = [0.2, 0.3, 0.2, 0.2];
  const reports = new ErrorReports({ send: (report) => sent.push(report), share: 0.25, random: () => chances.shift() ?? 0 });
  const log = new Logger('flowAuth', 'extended', [reports]);
  log.warning('not grave');
  log.exception('expected', new WrongPasswordException({ status: 401 }));
  log.exception('expected', new NetworkUnavailableFailure());
  log.exception('expected', new UnknownFailure(new NetworkUnavailableFailure()));
  const trace = { url: '/api', requestId: 'r-1', claims: {} };
  const failure = new HttpsException({ status: 500, trace });
  log.exception('of alex@example.com', failure, 'UserRepository');
  log.exception('left out', new Error('by chance'));
  const shown = new UnknownFailure(new TypeError('x is undefined'));
  log.exception('wrapped', shown);
  log.exception('on its way up', shown);
  reports.identify({ id: 'u-1' });
  reports.report(new Error('password: Secret123'), 'window');
  expect(sent).toMatchObject([
    { errorId: failure.id, requestId: 'r-1', tag: 'UserRepository', release: '3.23.0+8449' },
    { errorId: shown.id, message: 'wrapped – TypeError: x is undefined' },
    { userId: 'u-1', tag: 'window' },
  ]);
  expect(JSON.stringify(sent)).not.toMatch(/alex@|Secret123/);
});
