import { Logger } from '../core/logger';

export const silentLog = new Logger('common', 'none', []);
