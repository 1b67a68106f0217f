/** The names of a record's members, for records that hold no others than their type names. */
export const keysOf = <Of extends object>(record: Of): readonly (keyof Of & string)[] => Object.keys(record) as (keyof Of & string)[];
