import type { Region } from '@contract/region'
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
