import type { AreaCalls, AreaNode } from '@contract/area'
import { useCascaderAreaData } from '@vant/area-data'
import type { Handlers } from '../call'

type Option = ReturnType<typeof useCascaderAreaData>[number]

const toNode = ({ value, text, children }: Option): AreaNode => ({
  value,
  label: text,
  ...(children && { children: children.map(toNode) }),
})
const regions = useCascaderAreaData().map(toNode)

export const area: Handlers<AreaCalls> = {
  'area/getLocalArea': () => regions,
}
