import type { Decimal } from './decimal';

export const decimalMark = Symbol('decimal');

/** Recognises decimals by a mark, so that the start page needs none of their code. */
export const isDecimal = (value: unknown): value is Decimal => typeof value === 'object' && value !== null && decimalMark in value;
