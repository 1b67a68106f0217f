import appConfiguration from '../../../assets/config/app_config.json';
import logLevels from '../../../assets/config/log_config.json';
import { Database } from '../../backend/storage/database';
import { DiagnosticLog } from '../../backend/storage/diagnosticLog';
import type { Container } from '../../core/container';
import { ConsoleOutput } from '../../core/log/consoleOutput';
import { Loggers, readLogConfiguration } from '../../core/log/loggers';
import { SignOutHooks } from '../../core/signOutHooks';
import { logCastsTo } from '../../core/wire/json';
import { AppConfiguration } from '../../platform/configuration/appConfiguration';
import { createErrorReports } from '../../platform/errorReports/createErrorReports';
import { ErrorReports } from '../../platform/errorReports/errorReports';

/** Registers what exists before any feature. Error reports and logs come first, to cover the rest of the start. */
export function registerBase(container: Container): void {
  const configuration = new AppConfiguration(appConfiguration);
  const reports = createErrorReports(configuration.service('errors'));
  reports.listen();
  const loggers = new Loggers(readLogConfiguration(logLevels), import.meta.env.DEV ? [reports, new ConsoleOutput()] : [reports]);
  const database = new Database(loggers.get('common'));
  const diagnosticLog = new DiagnosticLog(database);
  loggers.addOutput(diagnosticLog);
  const log = loggers.get('main');
  log.info('Start app', 'Main');
  log.info('Setup utils', 'Main');
  logCastsTo(loggers.get('core'));

  container.singleton(Loggers, () => loggers);
  container.singleton(AppConfiguration, () => configuration);
  container.singleton(ErrorReports, () => reports);
  container.singleton(Database, () => database);
  container.singleton(DiagnosticLog, () => diagnosticLog);
  container.singleton(SignOutHooks, () => new SignOutHooks());
}
