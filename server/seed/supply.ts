import { changeService, serve, serviceBetween, type Service } from '../records/contacts/customer'
import { addGroup, regroup } from '../records/contacts/group'
import { asEmployee, identityOf, personal } from '../records/identity/identity'
import { membersOf } from '../records/organisation/employee'
import { addBusiness } from '../records/organisation/org-business'
import { business, organisations } from '../records/organisation/organisation'
import { changeSupply, supplySorts } from '../records/trade/goods/supply'
import { managerOf } from './business'
import type { Organisations } from './organisations'
import { addSamples } from './goods'
import type { People } from './people'
import { shelves } from './shelves'

/** Opens all that an organisation offers to one of its customers. */
export function supplyAll(service: Readonly<Service>) {
  const sorts = supplySorts(service).flatMap(({ children }) => children)
  changeSupply(service, {
    supplyState: 1,
    supplySorts: sorts.map(({ categoryId }) => categoryId),
  })
}

/** Who offers what besides the shops, and who gets it. The tea company buys from three others. */
export function seedSupply(people: People, { tea, linAtTea, zhaoAtTea, wuAtTrade }: Organisations) {
  const supplied = { state: 0, supplied: 1, withdrawn: 0 } as const
  addSamples(wuAtTrade.orgCode, shelves.好家日用, supplied)
  const pots = shelves.青禾茶业.split('\n').filter((line) => line.includes(' | 茶器/'))
  addSamples(organisations.find({ orgShortName: '陶然茶器' })!.orgCode, pots.join('\n'), supplied)
  for (const customer of [asEmployee(wuAtTrade), personal(people.zheng)])
    supplyAll(serviceBetween(tea, customer)!)

  const buyer = asEmployee(linAtTea)
  const { contactsGroupId } = addGroup(tea.orgCode, 5, '物料采购')
  for (const [orgShortName, buyers] of [
    ['陶然茶器', [linAtTea, zhaoAtTea]],
    ['好家日用', [zhaoAtTea]],
    ['彩虹文具', []],
  ] as const) {
    const { orgCode } = organisations.find({ orgShortName })!
    addBusiness(orgCode, business.supply)
    const [manager, ...waiters] = membersOf(orgCode).map(({ orgEmployeeNo }) => orgEmployeeNo)
    const service = serve(identityOf(2, manager!), buyer)
    changeService(service, { waiters, buyers: buyers.map(({ orgEmployeeNo }) => orgEmployeeNo) })
    supplyAll(service)
    if (buyers.length) regroup(service, tea.orgCode, contactsGroupId)
  }
  supplyAll(serviceBetween(managerOf('陶然茶器'), personal(people.lin))!)
}
