import type { Nothing } from './calls'
import type { ContactsGroup, OrgService, OrgServiceUseSort } from './contacts'
import type { CustomerInvitation, OrgProfile, RelationStaff, StaffChoice } from './customers'

interface Decision {
  ask: { customerApplyId: string }
  data: null
}

interface Provider {
  orgServiceId: string
}
interface ProviderBook {
  ask: Nothing
  data: { serviceList: OrgService[]; group: ContactsGroup[] }
}
interface ProviderDetail {
  ask: Provider
  /** Who serves the organisation, and its own employees who deal with them. */
  data: { orgInfo: OrgProfile; empListOfCus: RelationStaff[]; empListOfServ: RelationStaff[] }
}
interface Sort {
  orgServiceUseSortId: string
}
/** A search in a tree of favourites: its words, and conditions that may each be empty. */
interface SavedSearch {
  sortName: string
  professionId?: string
  areaId?: string
  marketIds?: string
}

type Sorts<Start extends string> = {
  [Path in `${Start}/listOrgServiceUseSort`]: { ask: Nothing; data: OrgServiceUseSort[] }
} & {
  /** With `pId` a search below that category, without it a new category. */
  [Path in `${Start}/saveOrgServiceUseSort`]: { ask: SavedSearch & { pId?: string }; data: null }
} & {
  [Path in `${Start}/updateSortName` | `${Start}/updateSort`]: { ask: Sort & SavedSearch; data: null }
} & {
  [Path in `${Start}/${'deleteOrgServiceUseSort' | 'setTop' | 'cancelTop'}`]: { ask: Sort; data: null }
}

/** The favourites of a person, and those of an employee. */
type SortCalls = Sorts<'serviceProvider/personalServiceProviderSort'> & Sorts<'emp/empServiceSort'>

export interface ProvidersCalls extends SortCalls {
  'serviceProvider/personalServiceProvider/queryOrgServiceOfAccount': {
    ask: { keywords?: string }
    data: OrgService[]
  }
  'serviceProvider/personalServiceProvider/getOrgServiceDetail': {
    ask: Provider
    data: { orgInfo: OrgProfile & { mainManagerEmpNo: string }; contacts: RelationStaff[] }
  }
  'serviceProvider/personalServiceProvider/deleteOrgService': { ask: Provider; data: null }

  'emp/service-provider/listOrgService': ProviderBook
  'emp/service-provider/queryOrgService': { ask: { keywords: string }; data: OrgService[] }
  'emp/service-provider/getOrgService': ProviderDetail
  'emp/service-provider/moveToGroup': { ask: Provider & { groupId: string | null }; data: null }
  'emp/service-provider/listServiceEmployee': { ask: Provider; data: StaffChoice }

  'mgr/org/org-service/listOrgService': ProviderBook
  'mgr/org/org-service/queryOrgService': { ask: { keywords: string }; data: OrgService[] }
  'mgr/org/org-service/getOrgService': ProviderDetail
  'mgr/org/org-service/moveToGroup': { ask: Provider & { groupId: string | null }; data: null }
  'mgr/org/org-service/listServiceEmployee': { ask: Provider; data: StaffChoice }
  'mgr/org/org-service/setServiceEmp': { ask: Provider & { orgEmployeeJson: string }; data: null }
  'mgr/org/org-service/deleteOrgService': { ask: Provider; data: null }

  /** An employee's organisation serves the caller from now on, and the two are friends. */
  'friends/addOrgServiceEmpApply': { ask: { targetEmpCode: string }; data: null }
  /** Asks an organisation, through one of its employees, to serve the caller's own. */
  'emp/service-provider/addServiceProviderApplyByEmp': { ask: { spEmpCode: string }; data: null }
  'emp/service-provider/listApplyServiceProvider': { ask: Nothing; data: CustomerInvitation[] }
  'emp/service-provider/agreeServiceApply': Decision
  'emp/service-provider/refuseServiceApply': Decision
}
