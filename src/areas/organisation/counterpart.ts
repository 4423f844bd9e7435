import type { Counterpart } from '@contract/organisation'

/** Whose addresses a page is about. */
export const counterpartOf = ({ identyType, identyCode = '' }: Record<string, string>): Counterpart => ({
  identyType: Number(identyType) === 2 ? 2 : 1,
  identyCode,
})
