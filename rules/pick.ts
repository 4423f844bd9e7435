/** A record of only these fields of another one. */
export const pick = <Entry extends object, Field extends keyof Entry>(entry: Entry, ...fields: Field[]) =>
  Object.fromEntries(fields.map((field) => [field, entry[field]])) as Pick<Entry, Field>

/** Whether a record has these fields. */
export const has = <Entry extends object>(entry: Entry, fields: Partial<Entry>) =>
  (Object.keys(fields) as (keyof Entry)[]).every((field) => entry[field] === fields[field])
