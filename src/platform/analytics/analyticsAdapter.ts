export type Parameters = Readonly<Record<string, string | number>>;

export interface AnalyticsEvent {
  readonly name: string;
  readonly time: Date;
  readonly parameters: Parameters;
}

/** Traits of a user: `email`, `accountModeId`, `fullName`, `phone`, `countryId`, if known. */
export type Traits = Parameters & { readonly id: string };

export interface Installation {
  readonly installId: string;
  readonly anonymousId: string;
}

/** An external analytics service. */
export interface AnalyticsAdapter {
  readonly name: string;
  start?(installation: Installation): void | Promise<void>;
  identify(traits: Traits): void | Promise<void>;
  event(event: AnalyticsEvent): void | Promise<void>;
  /** Called at sign-out. */
  forget?(): void | Promise<void>;
}
