/** What a bench has the broker say. Made before the measurement, so that making it costs neither side anything. */
export interface Script {
  /** What the hub's answers hold beside the usual, by call. */
  readonly replies?: Readonly<Record<string, object>>;
  readonly streams: readonly {
    /** Milliseconds between two messages. */
    readonly every: number;
    readonly messages: readonly string[];
  }[];
}

export const message = (target: string, records: readonly object[]): string => JSON.stringify({ type: 1, target, arguments: [records] });
