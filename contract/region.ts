import type { Nothing } from './calls'

/** Provinces, with their cities, with their districts. */
export interface Region {
  value: string
  label: string
  children?: Region[]
}

/** What lies below a district. */
export interface Street {
  areaId: string
  areaName: string
}

export interface RegionCalls {
  'receiver-address/listStreets': { ask: { areaId: string }; data: Street[] }
  'area/getLocalArea': { ask: Nothing; data: Region[] }
}
