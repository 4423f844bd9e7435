import type { RegionCalls } from '@contract/region'
import type { Handlers } from '../call'
import { regions } from '../records/region'

export const region: Handlers<RegionCalls> = {
  'area/getLocalArea': () => regions,
}
