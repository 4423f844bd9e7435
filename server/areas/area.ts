import type { AreaCalls } from '@contract/area'
import type { Handlers } from '../call'
import { regions } from '../records/region'

export const area: Handlers<AreaCalls> = {
  'area/getLocalArea': () => regions,
}
