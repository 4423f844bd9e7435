import type { Nothing } from './calls'

/** Provinces, with their cities, with their districts. */
export interface AreaNode {
  value: string
  label: string
  children?: AreaNode[]
}

export interface AreaCalls {
  'area/getLocalArea': { ask: Nothing; data: AreaNode[] }
}
