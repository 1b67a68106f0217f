/** Every browser on an iPhone or iPad uses the same engine, the only one with this property. */
export const isIPhone = (): boolean => globalThis.CSS?.supports('-webkit-touch-callout', 'none') === true;
