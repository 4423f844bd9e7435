import { readFileSync } from 'node:fs'
import { mostInList } from '@contract/calls'
import type { FastifyRequest } from 'fastify'
import { refuse } from './refuse'

/** How Fastify's validator works: nothing is turned into another type, and fields that the contract lacks are dropped. */
export const validation = { coerceTypes: false, useDefaults: false, removeAdditional: true }

let schemas: Record<string, object> | undefined

/** Many fields are lists in the form of a text. An address book is the longest: this is one of some 5000 people. */
const mostParts = 10_000

/** While one call is answered, all others wait. */
function isEndless(value: unknown): boolean {
  if (typeof value === 'string') return value.split(',', mostParts + 1).length > mostParts
  if (typeof value !== 'object' || !value) return false
  return (Array.isArray(value) && value.length > mostInList) || Object.values(value).some(isEndless)
}

/** Refuses a call that was asked for something else than the contract says, or for too much at once. */
export function checkAsk(request: FastifyRequest, path: string, ask: unknown) {
  schemas ??= JSON.parse(readFileSync('dist/asks.json', 'utf8')).schemas as Record<string, object>
  const fits = request.compileValidationSchema(schemas[path]!)
  if (fits(ask)) {
    if (isEndless(ask)) throw refuse('一次提交的内容过多，请分几次提交')
    return
  }
  const faults = fits.errors?.map(({ instancePath, message }) => `${instancePath} ${message}`)
  console.warn(path, `was asked wrongly: ${faults?.join(', ')}`)
  throw refuse('提交的内容有误，请重新打开应用后再试')
}
