/** A record of only these fields of another one. */
export const pick = <Entry extends object, Field extends keyof Entry>(entry: Entry, ...fields: Field[]) =>
  Object.fromEntries(fields.map((field) => [field, entry[field]])) as Pick<Entry, Field>

/** The names of the fields, for a record that was written out: one from elsewhere may have more than its type. */
export const keysOf = <Entry extends object>(entry: Entry) => Object.keys(entry) as (keyof Entry)[]

/** Whether a record has these fields. */
export const has = <Entry extends object>(entry: Entry, fields: Partial<Entry>) =>
  keysOf(fields).every((field) => entry[field] === fields[field])
