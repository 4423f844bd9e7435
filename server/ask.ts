import { readFileSync } from 'node:fs'
import type { FastifyRequest } from 'fastify'
import { refuse } from './refuse'

/** How Fastify's validator works: nothing is turned into another type, and fields that the contract lacks are dropped. */
export const validation = { coerceTypes: false, useDefaults: false, removeAdditional: true }

let schemas: Record<string, object> | undefined

/** Refuses a call that was asked for something else than the contract says. */
export function checkAsk(request: FastifyRequest, path: string, ask: unknown) {
  schemas ??= JSON.parse(readFileSync('dist/asks.json', 'utf8')).schemas as Record<string, object>
  const fits = request.compileValidationSchema(schemas[path]!)
  if (fits(ask)) return
  const faults = fits.errors?.map(({ instancePath, message }) => `${instancePath} ${message}`)
  console.warn(path, `was asked wrongly: ${faults?.join(', ')}`)
  throw refuse('提交的内容有误，请重新打开应用后再试')
}
