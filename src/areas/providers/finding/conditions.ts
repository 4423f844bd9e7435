import { withQuery } from '@rules/addresses'

/** What people look for when they search for service providers. */
export interface Conditions {
  keyword: string
  professionId: string
  professionName: string
  /** A city. */
  areaId: string
  marketIds: string[]
}

export const noConditions = (): Conditions => ({
  keyword: '',
  professionId: '',
  professionName: '',
  areaId: '',
  marketIds: [],
})

/** A page that there is once for the person, and once for an employee of the organisation. */
export const pageFor = (orgCode: string, page: string, params: Record<string, string> = {}) =>
  withQuery(`/pages/mgr/${orgCode ? 'org/emp/emp-service' : 'personal/service-provider'}/${page}`, {
    orgCode: orgCode || null,
    ...params,
  })

/** All organisations, or the own service providers among them, that fit the conditions. */
export const foundPage = (orgCode: string, findType: string, conditions: Conditions) =>
  pageFor(orgCode, 'find-service/find-service-result', {
    findType,
    keyword: conditions.keyword,
    professionId: conditions.professionId,
    professionName: conditions.professionName,
    areaId: conditions.areaId || 'null',
    marketIds: conditions.marketIds.join(),
  })
