import type { Region } from '@contract/region'
import { storage } from '@/platform/storage'
import { read } from './http'

const key = 'areaData'
let table: Region[] | undefined

/** Asks the server for the regions; the phone keeps them. */
async function checkAreaDataUpdate() {
  table = await read('area/getLocalArea', {})
  storage.set(key, table)
  return table
}

/** Provinces, cities and districts for pickers: at once where the phone has them. */
const getAreaData = async () => (table ??= storage.get<Region[]>(key) || (await checkAreaDataUpdate()))

export const $areaData = {
  checkAreaDataUpdate,
  getAreaData,
  /** The streets of a district. */
  getStreet: (areaId: string) => read('receiver-address/listStreets', { areaId }),
  /** Fills the `areaData` of a page. */
  getAreaDataTo: (page: { areaData: Region[] }) => getAreaData().then((regions) => (page.areaData = regions)),
}
