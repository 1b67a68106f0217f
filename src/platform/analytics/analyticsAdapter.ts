export type Parameters = Readonly<Record<string, string | number>>;

export interface AnalyticsEvent {
  readonly name: string;
  readonly time: Date;
  readonly parameters: Parameters;
}

/** What is told about a client: `email`, `accountModeId`, `fullName`, `phone`, `countryId`, as far as they are known. */
export type Traits = Parameters & { readonly id: string };

export interface Installation {
  readonly installId: string;
  readonly anonymousId: string;
}

/** One outside service that hears of what people do. */
export interface AnalyticsAdapter {
  readonly name: string;
  start?(installation: Installation): void | Promise<void>;
  identify(traits: Traits): void | Promise<void>;
  event(event: AnalyticsEvent): void | Promise<void>;
  /** The client has signed out. */
  forget?(): void | Promise<void>;
}
