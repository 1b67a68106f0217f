import type { Big } from 'big.js';

export const decimalMark = Symbol('decimal');

/** Recognises decimals by a mark, so that the start page needs none of their code. */
export const isDecimal = (value: unknown): value is Big => typeof value === 'object' && value !== null && decimalMark in value;
