import { ServiceKey } from '../../core/container';

/** Where an area of the broker's interface lies. */
export interface ApiDescriptor {
  readonly name?: string;
  readonly base: string;
  /** The domain group whose fastest domain takes the place of `base`. */
  readonly baseKey?: string;
  readonly version: string;
  readonly path: string;
  readonly properties: Readonly<Record<string, string>>;
}

export interface ApiModel {
  /** Candidate domains by group, in the order given. */
  readonly domains: ReadonlyMap<string, readonly string[]>;
  readonly descriptors: ReadonlyMap<string, ApiDescriptor>;
}

export const ApiModelKey = new ServiceKey<ApiModel>('ApiModel');
