import { applyForCode } from '../records/applying/code-apply'
import { changeService, serve } from '../records/contacts/customer'
import { addGroup, regroup } from '../records/contacts/group'
import { asEmployee, personal, type Identity } from '../records/identity/identity'
import { managersOf } from '../records/organisation/employee'
import { organisations } from '../records/organisation/organisation'
import { askForService, inviteCustomer } from '../records/relation/customer-apply'
import { addUseSort, useSortsOf } from '../records/relation/use-sort'
import type { Organisations } from './organisations'
import type { People } from './people'

/** Who runs an organisation. */
export const managerOf = (orgShortName: string) =>
  asEmployee(managersOf(organisations.find({ orgShortName })!.orgCode)[0]!)

/** A category of favourite service providers, with the searches below it. */
function addFavourites(owner: Identity, sortName: string, professionId: string, searches: string[]) {
  addUseSort(owner, { sortName })
  const pId = useSortsOf(owner).find((sort) => sort.sortName === sortName)!.orgServiceUseSortId
  for (const words of searches) addUseSort(owner, { pId, sortName: words, professionId })
}

/** Who serves whom, and who would like to. */
export function seedBusiness(people: People, { tea, ...orgs }: Organisations) {
  const [lin, linAtTea] = [personal(people.lin), asEmployee(orgs.linAtTea)]
  const wholesale = [asEmployee(orgs.wuAtTrade), managerOf('橄榄树粮油'), managerOf('禾味食品')]
  for (const [groupName, customers] of [
    ['批发客户', wholesale],
    ['老客户', [personal(people.zheng), personal(people.zhou)]],
  ] as const) {
    const { contactsGroupId } = addGroup(tea.orgCode, 4, groupName)
    for (const customer of customers) regroup(serve(linAtTea, customer), tea.orgCode, contactsGroupId)
  }
  const helped = serve(asEmployee(orgs.liAtTea), personal(people.he))
  changeService(helped, { waiters: [orgs.zhaoAtTea, orgs.wangAtTea].map((helper) => helper.orgEmployeeNo) })
  askForService(personal(people.ma), asEmployee(orgs.liAtTea))

  serve(asEmployee(orgs.sunAtBank), linAtTea)
  const owner = { applyName: '吴海川', mobilePhone: '13800000007', address: '江东北路15号' }
  applyForCode(asEmployee(orgs.wuAtTrade), { ...owner, accountType: 2, source: 2 })
  inviteCustomer(managerOf('一叶红'), linAtTea)
  addFavourites(linAtTea, '茶具礼盒', '0102', ['紫砂壶', '礼盒'])

  for (const provider of ['椒香源', '陶然茶器']) serve(managerOf(provider), lin)
  inviteCustomer(managerOf('云雾山茶行'), lin)
  addFavourites(lin, '干杂批发', '0103', ['花椒', '菌菇', '八角'])
}
