import { ServiceKey } from '../../core/container';

/** Address of one area of the broker's interface. */
export interface ApiDescriptor {
  readonly name?: string;
  readonly base: string;
  /** Domain group whose fastest domain replaces `base`. */
  readonly baseKey?: string;
  readonly version: string;
  readonly path: string;
  readonly properties: Readonly<Record<string, string>>;
}

export interface ApiModel {
  /** Candidate domains by group, most preferred first. */
  readonly domains: ReadonlyMap<string, readonly string[]>;
  /** Changes when the broker sends other addresses. */
  readonly descriptors: ReadonlyMap<string, ApiDescriptor>;
  /** Resolves when the addresses that the broker has sent before are known. */
  readonly ready?: Promise<unknown>;
}

export const ApiModelKey = new ServiceKey<ApiModel>('ApiModel');
