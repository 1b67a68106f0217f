/** What this build calls itself before the broker. */
export const appVersion = '3.23.0';
export const buildVersion = '8449';
export const applicationId = 1;
export const tenant = 'qrv';
