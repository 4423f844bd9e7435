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

/** The folder with the provider pages of the person, or of an employee of the organisation. */
export const providerPages = (orgCode?: string) =>
  orgCode ? '/pages/mgr/org/emp/emp-service' : '/pages/mgr/personal/service-provider'

/** All organisations, or the own service providers among them, that fit the conditions. */
export const foundPage = (orgCode: string | undefined, findType: string, conditions: Conditions) =>
  withQuery(`${providerPages(orgCode)}/find-service/find-service-result`, {
    ...{ orgCode: orgCode || null, findType, keyword: conditions.keyword },
    ...{ professionId: conditions.professionId, professionName: conditions.professionName },
    areaId: conditions.areaId || 'null',
    marketIds: conditions.marketIds.join(),
  })
