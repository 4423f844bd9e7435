/** Provinces, with their cities, with their districts. */
export interface AreaNode {
  value: string
  label: string
  children?: AreaNode[]
}

export interface AreaCalls {
  'area/getLocalArea': { ask: Record<never, never>; data: AreaNode[] }
}
