import { readFileSync } from 'node:fs'
import type { Region, Street } from '@contract/region'
import { useCascaderAreaData } from '@vant/area-data'

type Option = ReturnType<typeof useCascaderAreaData>[number]

const toNode = ({ value, text, children }: Option): Region => ({
  value,
  label: text,
  ...(children && { children: children.map(toNode) }),
})

/** Provinces, with their cities, with their districts. */
export const regions = useCascaderAreaData().map(toNode)

/** The names from the province down to the region, or undefined for an unknown one. */
export function regionNames(id: string, nodes = regions): string[] | undefined {
  for (const { value, label, children } of nodes) {
    const below = value === id ? [] : children && regionNames(id, children)
    if (below) return [label, ...below]
  }
}

/** A line for each district: its id, then its streets, each with the rest of its id before the name. */
let streetTable = ''

/** The streets of a district; one of which none are known is a street itself. */
export function streetsOf(districtId: string): Street[] {
  const names = /^\d{6}$/.test(districtId) && regionNames(districtId)
  if (!names || names.length < 3) return []
  streetTable ||= `\n${readFileSync(new URL('streets.txt', import.meta.url), 'utf8')}`
  const start = streetTable.indexOf(`\n${districtId} `) + 1
  if (!start) return [{ areaId: `${districtId}000`, areaName: names.at(-1)! }]
  const [, ...streets] = streetTable.slice(start, streetTable.indexOf('\n', start)).split(' ')
  return streets.map((street) => ({ areaId: districtId + street.slice(0, 3), areaName: street.slice(3) }))
}
