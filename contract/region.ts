import type { Nothing } from './calls'

/** Provinces, with their cities, with their districts. */
export interface Region {
  value: string
  label: string
  children?: Region[]
}

export interface RegionCalls {
  'area/getLocalArea': { ask: Nothing; data: Region[] }
}
