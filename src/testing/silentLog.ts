import { Logger } from '../core/log/logger';

export const silentLog = new Logger('common', 'none', []);
