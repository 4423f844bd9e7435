import type { AreaNode } from '@contract/area'
import { storage } from '@/platform/storage'
import { read } from './http'

const key = 'areaData'
let table: AreaNode[] | undefined

/** Asks the server for the regions; the phone keeps them. */
async function checkAreaDataUpdate() {
  table = await read('area/getLocalArea', {})
  storage.set(key, table)
  return table
}

/** Provinces, cities and districts for pickers: at once where the phone has them. */
const getAreaData = async () => (table ??= storage.get<AreaNode[]>(key) || (await checkAreaDataUpdate()))

export const $areaData = {
  checkAreaDataUpdate,
  getAreaData,
  /** Fills the `areaData` of a page. */
  getAreaDataTo: (page: { areaData: AreaNode[] }) => getAreaData().then((areas) => (page.areaData = areas)),
}
