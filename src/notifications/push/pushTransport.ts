import type { PushGateway } from './pushGateway';

/** Receives messages of the broker on this device. */
export interface PushTransport {
  /** Name used by the broker. */
  readonly name: 'Pushy' | 'Firebase';
  /** Enables messages for the signed-in user. Resolves with the token. */
  open(serialNumber: string): Promise<string>;
  /** Disables messages for the user. Resolves with the token for messages to everybody, if there is one. */
  close(serialNumber: string): Promise<string | undefined>;
}

/** Has a permanent token, which is enabled and disabled. */
export const pushy = (gateway: PushGateway): PushTransport => {
  const enable = async (serialNumber: string, isEnabled: boolean): Promise<string> => {
    const token = await gateway.register('Pushy', serialNumber, isEnabled ? undefined : null);
    await gateway.enable(token, isEnabled);
    return token;
  };
  return {
    name: 'Pushy',
    open: (serialNumber) => enable(serialNumber, true),
    close: (serialNumber) => enable(serialNumber, false),
  };
};

/** Has a token only while messages are enabled. */
export const firebase = (gateway: PushGateway): PushTransport => ({
  name: 'Firebase',
  open: (serialNumber) => gateway.register('Firebase', serialNumber),
  close: async (serialNumber) => {
    await gateway.drop(await gateway.register('Firebase', serialNumber, null));
    return undefined;
  },
});

/** Some brands use only one transport; otherwise the broker's configuration decides. */
export function choosePushTransport(brand: string, configured: string): 'Pushy' | 'Firebase' {
  if (brand === 'tessan-cn') return 'Pushy';
  return brand === 'vorlen' || configured === 'Firebase' ? 'Firebase' : 'Pushy';
}
