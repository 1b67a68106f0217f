import type { PushGateway } from './pushGateway';

/** Brings the messages of the broker to this device. */
export interface PushTransport {
  /** As the broker calls it. */
  readonly name: 'Pushy' | 'Firebase';
  /** From now on messages for the signed-in client come, under the token that this gives. */
  open(serialNumber: string): Promise<string>;
  /** Nothing for a client comes any more; gives the token under which messages for everybody still do. */
  close(serialNumber: string): Promise<string | undefined>;
}

/** Keeps its token for good and holds back what is for a client. */
export const pushy = (gateway: PushGateway): PushTransport => {
  const enable = async (serialNumber: string, isEnabled: boolean): Promise<string> => {
    const token = await gateway.register('Pushy', serialNumber);
    await gateway.enable(token, isEnabled);
    return token;
  };
  return {
    name: 'Pushy',
    open: (serialNumber) => enable(serialNumber, true),
    close: (serialNumber) => enable(serialNumber, false),
  };
};

/** Has a token only as long as messages may come. */
export const firebase = (gateway: PushGateway): PushTransport => ({
  name: 'Firebase',
  open: (serialNumber) => gateway.register('Firebase', serialNumber),
  close: async (serialNumber) => {
    await gateway.drop(await gateway.register('Firebase', serialNumber));
    return undefined;
  },
});

/** The brand decides where it has only one of them, else the broker's configuration. */
export function choosePushTransport(brand: string, configured: string): 'Pushy' | 'Firebase' {
  if (brand === 'tessan-cn') return 'Pushy';
  return brand === 'vorlen' || configured === 'Firebase' ? 'Firebase' : 'Pushy';
}
