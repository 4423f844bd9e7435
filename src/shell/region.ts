import type { Region } from '@contract/region'
import { storage } from '@/platform/storage'
import { read } from './http'

const key = 'areaData'
const timeKey = 'areaDataTime'
let table: Region[] | undefined

async function loadAreaData() {
  table = await read('area/getLocalArea', {})
  storage.set(key, table)
  storage.set(timeKey, Date.now())
  return table
}

/** Provinces, cities and districts for pickers: at once where the phone has them. */
const getAreaData = async () => (table ??= storage.get<Region[]>(key) || (await loadAreaData()))

const week = 7 * 24 * 3600 * 1000
/** Asks the server for the regions, which are many and seldom change, once a week. */
async function checkAreaDataUpdate() {
  const loaded = storage.get<number>(timeKey) || 0
  if (Date.now() > loaded + week) await loadAreaData()
}

export const $areaData = {
  checkAreaDataUpdate,
  getAreaData,
  getStreet: (areaId: string) => read('receiver-address/listStreets', { areaId }),
  /** Fills the `areaData` of a page. */
  getAreaDataTo: (page: { areaData: Region[] }) => getAreaData().then((regions) => (page.areaData = regions)),
}
