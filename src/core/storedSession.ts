/** Where the stored tokens are. The service worker looks there whether a user is signed in. */
export const storedSession = { database: 'qrv', table: 'secure', key: 'secureStorageTokensKey' } as const;
