import type { RegionCalls } from '@contract/region'
import type { Handlers } from '../call'
import { regions, streetsOf } from '../records/common/region'

export const region: Handlers<RegionCalls> = {
  'area/getLocalArea': () => regions,
  'receiver-address/listStreets': ({ ask }) => streetsOf(ask.areaId),
}
