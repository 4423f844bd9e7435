import type { AsSeen, Flag, Nothing, PageAsk, PageData, Seen } from './calls'
import type { ContactsGroup, OrgService, OrgServiceUseSort, UserInfo } from './contacts'
import type { CustomerInvitation, OrgProfile, RelationStaff, StaffChoice } from './customers'
import type { SupplyGoods } from './goods'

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
/** An employee of the caller's organisation who buys from a provider. */
export interface Buyer {
  orgEmployeeNo: string
  employeeName: string
  employeeLogo: string
  job: string
  /** Names of departments, as one text. */
  department: string
}

/** A provider as the one from whom an organisation buys. */
export interface SupplierInfo {
  orgInfo: OrgProfile & { fullAreaName: string }
  supplierContacts: (RelationStaff & { buyerList: Buyer[] })[]
  supplyList: SupplyGoods[]
}
export interface ProviderShop {
  orgCode: string
  shopCode: string
  shopName: string
  shopLogo: string
  /** In what it trades. */
  categoryName: string
}
/** A supplier in the book of those who buy. */
export interface Supplier extends OrgService {
  /** The relation with it: what `orgServiceId` is elsewhere. */
  contactsId: string
  buyerList: Buyer[]
  /** How many goods it supplies, and the numbers of their categories. */
  supplyTotal: number
  supplySorts: number[]
}
/** Categories in which somebody supplies, below one of the first level, with the number of suppliers in each. */
export interface SuppliedSorts {
  letter: string
  sortList: { id: number; name: string; number: number }[]
}
interface SupplierPerson {
  ask: Provider & { orgEmployeeNo: string }
  data: { employeeInfo: UserInfo; buyerList: Buyer[] }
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

/** A search below a category, as it is listed. */
export interface ListedSearch extends OrgServiceUseSort {
  professionName: string
  /** Separated by commas. */
  marketNames: string
}

/** Which organisations are looked for. An empty condition fits all. */
export interface ProviderSearch {
  keyword: string
  /** A trade with all its branches, or one of them. */
  professionId: string
  /** Cities. */
  areaIds: string[]
  marketIds: string[]
}

/** Somebody at the front desk of an organisation. */
export interface ReceptionStaff {
  orgEmployeeNo: string
  employeeName: string
  /** 1 when outsiders see another name, and with it another job. */
  outsideState: Flag
  outsideEmployeeName: string
  outsideJobName: string
  employeeLogo: string
  employeeImUserId: string
}

/** An organisation that fits a search. */
export interface ServiceProviderMatch {
  orgCode: string
  orgName: string
  orgLogo: string
  orgDesc: string
  mergerName: string
  marketName: string
  /** Empty unless it serves the identity already. */
  orgServiceId: string
  /** It sells to the identity in quick trade. */
  quickShowSell: boolean
  /** The identity may ask it to become a service provider. */
  showAdd: boolean
  /** Who sells, who decides about applications, and whom to write to. */
  customerManagerCode: string
  mainManagerEmpNo: string
  employeeImUserId: string
  orgReceptionList: ReceptionStaff[]
}

/** A service provider of the identity that fits a search. */
export interface OwnProviderMatch extends Omit<OrgService, 'employeeImUserId'> {
  customerManagerImUserId: string
}

type Sorts<Start extends string> = {
  [Path in `${Start}/listOrgServiceUseSort`]: { ask: Nothing; data: OrgServiceUseSort[] }
} & {
  /** With `pId` a search below that category, without it a new category. */
  [Path in `${Start}/saveOrgServiceUseSort`]: { ask: SavedSearch & { pId?: string }; data: null }
} & {
  [Path in `${Start}/updateSortName`]: { ask: Sort & SavedSearch; data: null }
} & {
  [Path in `${Start}/updateSort`]: { ask: Sort & SavedSearch & AsSeen; data: null }
} & {
  [Path in `${Start}/${'deleteOrgServiceUseSort' | 'setTop' | 'cancelTop'}`]: { ask: Sort; data: null }
} & {
  /** The searches of a category whose words hold `keyword`. */
  [Path in `${Start}/listChildSort`]: { ask: { pId: string; keyword: string }; data: ListedSearch[] }
} & {
  [Path in `${Start}/getSortDetail`]: { ask: Sort; data: Required<SavedSearch> & Seen }
} & {
  /** Page by page organisations, all or only own providers; without a page all own providers, in `orgList`. */
  [Path in `${Start}/searchServiceProvider`]: {
    ask: ProviderSearch & Partial<PageAsk> & { findType?: 'findAll' | 'findMine' }
    data: PageData<ServiceProviderMatch> & { orgList: OwnProviderMatch[] }
  }
} & {
  /** The own providers that fit a saved search, and what it looks for. */
  [Path in `${Start}/searchServiceProviderBySort`]: {
    ask: Sort
    data: {
      orgList: OwnProviderMatch[]
      keyword: string
      professionId: string
      professionName: string
      areaId: string
      marketIds: string
    }
  }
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
    data: {
      /** `shopCode` is empty without a shop; `supplyState` is 1 once the person may see what it supplies. */
      orgInfo: OrgProfile & { mainManagerEmpNo: string; shopCode: string; supplyState: Flag }
      contacts: RelationStaff[]
    }
  }
  /** Refused where the provider has no shop. */
  'serviceProvider/personalServiceProvider/getShopBizOfOrgService': {
    ask: Provider
    data: { shopInfo: ProviderShop }
  }
  'serviceProvider/personalServiceProvider/deleteOrgService': { ask: Provider; data: null }

  'emp/service-provider/listOrgService': ProviderBook
  'emp/service-provider/queryOrgService': { ask: { keywords: string }; data: OrgService[] }
  'emp/service-provider/getOrgService': ProviderDetail
  'emp/service-provider/moveToGroup': { ask: Provider & { groupId: string | null }; data: null }
  'emp/service-provider/listServiceEmployee': { ask: Provider; data: StaffChoice }

  'emp/service-provider/getSupplierInfo': { ask: Provider; data: SupplierInfo }
  'emp/service-provider/getSupplierPersonInfo': SupplierPerson

  'mgr/org/org-service/listOrgService': ProviderBook
  'mgr/org/org-service/queryOrgService': { ask: { keywords: string }; data: OrgService[] }
  'mgr/org/org-service/getOrgService': ProviderDetail
  'mgr/org/org-service/moveToGroup': { ask: Provider & { groupId: string | null }; data: null }
  'mgr/org/org-service/listServiceEmployee': { ask: Provider; data: StaffChoice }
  'mgr/org/org-service/setServiceEmp': { ask: Provider & { orgEmployeeJson: string }; data: null }
  'mgr/org/org-service/deleteOrgService': { ask: Provider; data: null }
  'org/mgr/org-service/listSuppliers': {
    ask: Nothing
    data: { supplierList: Supplier[]; group: ContactsGroup[]; sortShowList: SuppliedSorts[] }
  }
  'org/mgr/org-service/getSupplierInfo': { ask: Provider; data: SupplierInfo }
  'org/mgr/org-service/getSupplierPersonInfo': SupplierPerson

  /**
   * An employee's organisation serves the caller from now on, and the two are friends. Without the scanned code of the
   * employee, and for those whom the employee has removed, it is an application, and nobody is `added` yet.
   */
  'friends/addOrgServiceEmpApply': {
    ask: { targetEmpCode: string; qrcode?: string }
    data: { added: boolean }
  }
  /** Asks an organisation, through one of its employees, to serve the caller's own. */
  'emp/service-provider/addServiceProviderApplyByEmp': { ask: { spEmpCode: string }; data: null }
  'emp/service-provider/listApplyServiceProvider': { ask: Nothing; data: CustomerInvitation[] }
  'emp/service-provider/agreeServiceApply': Decision
  'emp/service-provider/refuseServiceApply': Decision
}
