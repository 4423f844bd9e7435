import type { PageAsk } from '@contract/calls'
import type { ProvidersCalls, ProviderSearch } from '@contract/providers'
import { idsIn } from '@rules/lists'
import type { Call, Handlers } from '../call'
import { noteReader } from '../readers'
import { isCodeOf } from '../records/account/qrcode'
import { professionName } from '../records/common/profession'
import { changeService, endService, providersOf, services } from '../records/contacts/customer'
import { groupsOf, regroup } from '../records/contacts/group'
import { buyersOf, changedStaff, contactsFor, staffChoice } from '../records/contacts/relation-staff'
import { activeIdentity, asEmployee, personal, type Identity } from '../records/identity/identity'
import { managersOf, type Employee } from '../records/organisation/employee'
import { organisations } from '../records/organisation/organisation'
import { addProvider, askForService, decide, receivedInvitations } from '../records/relation/customer-apply'
import { findOwnProviders, findProviders } from '../records/relation/provider-search'
import { orgProfile, providerOf, providerRow, searchProviders } from '../records/relation/relation-books'
import { providerShop, supplierBook, supplierInfo, supplierPerson } from '../records/relation/supplier'
import {
  addUseSort,
  changeUseSort,
  removeUseSort,
  savedSearch,
  searchesOf,
  setOnTop,
  useSortsOf,
} from '../records/relation/use-sort'

type OfProvider<More = unknown> = Call<{ orgServiceId: string } & More>

/** A provider that the identity may ask about, who sees from now on what becomes of it. */
function providerFor({ caller, ask }: OfProvider, mine: Identity) {
  const service = providerOf(mine, ask.orgServiceId)
  noteReader(caller.userAccountNo, 'organisation', service.orgCode)
  return { mine, service }
}
const own = (call: OfProvider) => providerFor(call, asEmployee(call.employee))
const getOrgService = (call: OfProvider) => {
  const { mine, service } = own(call)
  return {
    orgInfo: orgProfile(service.orgCode),
    empListOfCus: contactsFor(mine, service),
    empListOfServ: buyersOf(mine, service),
  }
}
const listServiceEmployee = (call: OfProvider) => {
  const { mine, service } = own(call)
  return staffChoice(mine, service, buyersOf(mine, service))
}
const moveToGroup =
  (owner: 'orgCode' | 'identyCode') =>
  (call: OfProvider<{ groupId: string | null }>): undefined => {
    const { mine, service } = own(call)
    regroup(service, mine[owner], call.ask.groupId)
  }

const getSupplierInfo = (call: OfProvider) => {
  const { mine, service } = own(call)
  return supplierInfo(mine, service)
}
const getSupplierPersonInfo = (call: OfProvider<{ orgEmployeeNo: string }>) =>
  supplierPerson(own(call).service, call.ask.orgEmployeeNo)

/** All providers of an employee's organisation, in the groups of the owner; and those with whom the employee deals. */
const orgBook = ({ orgCode }: Readonly<Employee>, owner = orgCode) =>
  services.filter({ customerCode: orgCode }).map((service) => providerRow(service, owner))
const ownBook = (employee: Readonly<Employee>) =>
  providersOf(asEmployee(employee)).map((service) => providerRow(service, employee.orgEmployeeNo))

/** The calls for the favourites of the identity that `whose` finds. */
function sorts(whose: (call: Call<unknown>) => Identity) {
  const done =
    <Ask>(act: (identity: Identity, ask: Ask) => unknown) =>
    (call: Call<Ask>): undefined => {
      act(whose(call), call.ask)
    }
  type Sort = { orgServiceUseSortId: string }
  type Change = Sort & Parameters<typeof changeUseSort>[2]
  const change = done((mine, { orgServiceUseSortId, ...given }: Change) =>
    changeUseSort(mine, orgServiceUseSortId, given),
  )
  type Search = ProviderSearch & Partial<PageAsk> & { findType?: 'findAll' | 'findMine' }
  return {
    list: (call: Call<unknown>) => useSortsOf(whose(call)),
    listChild: (call: Call<{ pId: string; keyword: string }>) =>
      searchesOf(whose(call), call.ask.pId, call.ask.keyword),
    detail: (call: Call<Sort>) => savedSearch(whose(call), call.ask.orgServiceUseSortId),
    search(call: Call<Search>) {
      const { ask } = call
      const mine = whose(call)
      if (ask.pageNo) return { ...findProviders(mine, ask), orgList: [] }
      return { records: [], total: 0, pages: 0, orgList: findOwnProviders(mine, ask) }
    },
    searchBySort(call: Call<Sort>) {
      const mine = whose(call)
      const { sortName: keyword, ...conditions } = savedSearch(mine, call.ask.orgServiceUseSortId)
      const { professionId, areaId, marketIds } = conditions
      const search = { keyword, professionId, areaIds: idsIn(areaId), marketIds: idsIn(marketIds) }
      return {
        keyword,
        ...conditions,
        professionName: professionName(professionId),
        orgList: findOwnProviders(mine, search),
      }
    },
    save: done(addUseSort),
    change,
    remove: done((mine, ask: Sort) => removeUseSort(mine, ask.orgServiceUseSortId)),
    setTop: done((mine, ask: Sort) => setOnTop(mine, ask.orgServiceUseSortId, 1)),
    cancelTop: done((mine, ask: Sort) => setOnTop(mine, ask.orgServiceUseSortId, 0)),
  }
}
const personalSorts = sorts(({ caller }) => personal(caller))
const employeeSorts = sorts(({ employee }) => asEmployee(employee))

export const providers: Handlers<ProvidersCalls> = {
  'friends/addOrgServiceEmpApply'({ ask, identity }) {
    const provider = activeIdentity(2, ask.targetEmpCode)
    return { added: addProvider(identity, provider, isCodeOf(ask.qrcode ?? '', provider)) }
  },

  'serviceProvider/personalServiceProvider/queryOrgServiceOfAccount': ({ ask, caller }) =>
    searchProviders(
      providersOf(personal(caller)).map((service) => providerRow(service, caller.userAccountNo)),
      ask.keywords,
    ),
  'serviceProvider/personalServiceProvider/getOrgServiceDetail'(call) {
    const { mine, service } = providerFor(call, personal(call.caller))
    const mainManager = managersOf(service.orgCode).find((manager) => manager.mainManager === 1)
    return {
      orgInfo: {
        ...orgProfile(service.orgCode),
        mainManagerEmpNo: mainManager?.orgEmployeeNo ?? '',
        shopCode: organisations.get(service.orgCode)!.shopCode,
        supplyState: service.supplyState,
      },
      contacts: contactsFor(mine, service),
    }
  },
  'serviceProvider/personalServiceProvider/getShopBizOfOrgService': ({ ask, caller }) => ({
    shopInfo: providerShop(providerOf(personal(caller), ask.orgServiceId).orgCode),
  }),
  'serviceProvider/personalServiceProvider/deleteOrgService'({ ask, caller }) {
    endService(providerOf(personal(caller), ask.orgServiceId))
  },

  'emp/service-provider/listOrgService': ({ employee }) => ({
    serviceList: ownBook(employee),
    group: groupsOf(employee.orgEmployeeNo, 7),
  }),
  'emp/service-provider/queryOrgService': ({ ask, employee }) =>
    searchProviders(orgBook(employee, employee.orgEmployeeNo), ask.keywords),
  'emp/service-provider/getOrgService': getOrgService,
  'emp/service-provider/moveToGroup': moveToGroup('identyCode'),
  'emp/service-provider/listServiceEmployee': listServiceEmployee,
  'emp/service-provider/getSupplierInfo': getSupplierInfo,
  'emp/service-provider/getSupplierPersonInfo': getSupplierPersonInfo,

  'mgr/org/org-service/listOrgService': ({ employee }) => ({
    serviceList: orgBook(employee),
    group: groupsOf(employee.orgCode, 5),
  }),
  'mgr/org/org-service/queryOrgService': ({ ask, employee }) =>
    searchProviders(orgBook(employee), ask.keywords),
  'mgr/org/org-service/getOrgService': getOrgService,
  'mgr/org/org-service/moveToGroup': moveToGroup('orgCode'),
  'mgr/org/org-service/listServiceEmployee': listServiceEmployee,
  'mgr/org/org-service/setServiceEmp'(call) {
    const { mine, service } = own(call)
    changeService(service, { buyers: changedStaff(mine.orgCode, service.buyers, call.ask.orgEmployeeJson) })
  },
  'mgr/org/org-service/deleteOrgService'(call) {
    endService(own(call).service)
  },
  'org/mgr/org-service/listSuppliers': ({ employee }) => supplierBook(employee.orgCode),
  'org/mgr/org-service/getSupplierInfo': getSupplierInfo,
  'org/mgr/org-service/getSupplierPersonInfo': getSupplierPersonInfo,

  'emp/service-provider/addServiceProviderApplyByEmp'({ ask, employee }) {
    askForService(asEmployee(employee), activeIdentity(2, ask.spEmpCode))
  },
  'emp/service-provider/listApplyServiceProvider': ({ employee }) =>
    receivedInvitations(asEmployee(employee)),
  'emp/service-provider/agreeServiceApply'({ ask, employee }) {
    decide(asEmployee(employee), ask.customerApplyId, 1)
  },
  'emp/service-provider/refuseServiceApply'({ ask, employee }) {
    decide(asEmployee(employee), ask.customerApplyId, -1)
  },

  'serviceProvider/personalServiceProviderSort/listOrgServiceUseSort': personalSorts.list,
  'serviceProvider/personalServiceProviderSort/saveOrgServiceUseSort': personalSorts.save,
  'serviceProvider/personalServiceProviderSort/updateSortName': personalSorts.change,
  'serviceProvider/personalServiceProviderSort/updateSort': personalSorts.change,
  'serviceProvider/personalServiceProviderSort/deleteOrgServiceUseSort': personalSorts.remove,
  'serviceProvider/personalServiceProviderSort/setTop': personalSorts.setTop,
  'serviceProvider/personalServiceProviderSort/cancelTop': personalSorts.cancelTop,
  'serviceProvider/personalServiceProviderSort/listChildSort': personalSorts.listChild,
  'serviceProvider/personalServiceProviderSort/getSortDetail': personalSorts.detail,
  'serviceProvider/personalServiceProviderSort/searchServiceProvider': personalSorts.search,
  'serviceProvider/personalServiceProviderSort/searchServiceProviderBySort': personalSorts.searchBySort,

  'emp/empServiceSort/listOrgServiceUseSort': employeeSorts.list,
  'emp/empServiceSort/saveOrgServiceUseSort': employeeSorts.save,
  'emp/empServiceSort/updateSortName': employeeSorts.change,
  'emp/empServiceSort/updateSort': employeeSorts.change,
  'emp/empServiceSort/deleteOrgServiceUseSort': employeeSorts.remove,
  'emp/empServiceSort/setTop': employeeSorts.setTop,
  'emp/empServiceSort/cancelTop': employeeSorts.cancelTop,
  'emp/empServiceSort/listChildSort': employeeSorts.listChild,
  'emp/empServiceSort/getSortDetail': employeeSorts.detail,
  'emp/empServiceSort/searchServiceProvider': employeeSorts.search,
  'emp/empServiceSort/searchServiceProviderBySort': employeeSorts.searchBySort,
}
