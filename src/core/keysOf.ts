/** `Object.keys` with the types of the keys. Only for records without additional members. */
export const keysOf = <Of extends object>(record: Of): readonly (keyof Of & string)[] => Object.keys(record) as (keyof Of & string)[];
