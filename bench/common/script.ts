/** Messages that a bench's broker sends. Generated before the measurement, so that neither page pays for it. */
export interface Script {
  /** Additional content of the hub's replies, by call. */
  readonly replies?: Readonly<Record<string, object>>;
  readonly streams: readonly {
    /** Milliseconds between two messages. */
    readonly every: number;
    readonly messages: readonly string[];
  }[];
}

export const message = (target: string, records: readonly object[]): string => JSON.stringify({ type: 1, target, arguments: [records] });
