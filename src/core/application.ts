import { version } from '../../package.json';

/** Version that the app reports to the broker. */
export const appVersion: string = version;
export const buildVersion = '8449';
export const applicationId = 1;
export const tenant = 'qrv';
