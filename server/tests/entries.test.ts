import type { MenuPage } from '@contract/action'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { findByPhone, register } from '../records/account/account'
import { addReceiverAddress } from '../records/account/receiver-address'
import { asEmployee, personal } from '../records/identity/identity'
import { changeEmployee } from '../records/organisation/employee'
import { chatBetween } from '../records/relation/relation'
import { digits } from '../random'
import { plainSku, sell } from '../seed/goods'
import { order } from '../seed/orders'
import { newOrganisation } from './test-organisation'
import { startServer } from './testing'

let server: Awaited<ReturnType<typeof startServer>>
beforeAll(async () => void (server = await startServer()))
afterAll(() => server.app.close())

const titles = (entries: readonly MenuPage[]): string[] =>
  entries.flatMap(({ title, children }) => (children ? titles(children) : title))

async function menusOf({ phone }: { phone: string }) {
  const { data } = await server.call('org/query/getUserOrg', {}, { token: server.signIn(phone) })
  return data[0]!.orgAppMenuPage
}

const workbenches = {
  店铺: 'shopMenuPage',
  商品交易: 'quickMenuPage',
  采购: 'purchaseMenuPage',
  供应: 'supplyMenuPage',
} as const

/** What somebody finds with one right alone: the entry of the workbench, and what stands there. */
const rights: [permissionId: string, business: keyof typeof workbenches | '', entries: string][] = [
  ['102', '店铺', '商品管理 全部商品 发布商品'],
  ['103', '店铺', '店铺分类'],
  ['104', '店铺', '店铺精选'],
  ['105', '店铺', '店铺推荐 店铺活动'],
  ['112', '店铺', '店铺订单 退款/售后'],
  ['113', '店铺', '退款/售后'],
  ['114', '店铺', '店铺订单'],
  // They answer buyers in chats.
  ['122', '', ''],
  ['302', '采购', '采购订单 采购售后'],
  ['303', '采购', '采购售后'],
  // What was found is noted down.
  ['304', '采购', '找货源 采购单'],
  ['305', '采购', '找货源 采购单'],
  ['702', '商品交易', '交易订单'],
  ['703', '商品交易', '交易售后'],
  ['704', '商品交易', '销售开单'],
  ['705', '商品交易', '商品管理'],
]

test('each right shows what it opens, and no workbench stands empty', async () => {
  const { employee } = newOrganisation()
  for (const [permissionId, business, entries] of rights) {
    changeEmployee(employee.orgEmployeeNo, { permissionIdList: [permissionId] })
    const menus = await menusOf(employee)
    const panel = titles(menus.myOrgBizMenuPage).filter((title) => title in workbenches)
    const found = Object.values(workbenches).flatMap((name) => titles(menus[name]))
    expect([permissionId, panel.join(), found.join(' ')]).toEqual([permissionId, business, entries])
  }
})

test('who runs something finds it, where something sold waits in the first row', async () => {
  const org = newOrganisation()
  const panel = async (person: { phone: string }) => titles((await menusOf(person)).myOrgBizMenuPage)
  expect((await panel(org.mainManager)).slice(0, 4)).toEqual(['联系人', '客户', '店铺', '商品交易'])
  expect((await panel(org.shopManager)).slice(0, 4)).toEqual(['联系人', '客户', '店铺', '服务商'])
  for (const [person, names] of [
    [org.subManager, ['店铺', '商品交易', '采购', '供应']],
    [org.quickManager, ['商品交易']],
    [org.purchaseManager, ['采购']],
    [org.supplyManager, ['供应']],
    [org.employee, []],
  ] as const)
    expect((await panel(person)).filter((title) => title in workbenches)).toEqual(names)
  const { supplyMenuPage } = await menusOf(org.supplyManager)
  expect(titles(supplyMenuPage)).toEqual(['客户管理', '商品管理', '发布商品', '员工管理'])
})

test('whoever deals with the orders of a shop and its buyers may write to each other, and nobody else', () => {
  const { orgCode, employee } = newOrganisation()
  const [phone, other] = [`17${digits(9)}`, `17${digits(9)}`]
  for (const one of [phone, other]) register({ phone: one })
  const { userAccountNo } = findByPhone(phone)!
  const street = { areaId: '330106008', address: '龙井路1号' }
  addReceiverAddress(userAccountNo, { truename: '何欣', mobilePhone: '13800000009', ...street })
  const [tea] = sell(orgCode, [['明前龙井', '绿茶', 'goods-01', 9, 9, 5]])
  order(userAccountNo, [[plainSku(tea!), 1]])
  const mayWrite = (to: string, permissionId: string) => {
    const clerk = changeEmployee(employee.orgEmployeeNo, { permissionIdList: [permissionId] })
    const [seller, buyer] = [asEmployee(clerk), personal(findByPhone(to)!)]
    return [chatBetween(seller, buyer).canChat, chatBetween(buyer, seller).canChat]
  }
  for (const right of ['112', '113', '114', '122']) expect(mayWrite(phone, right)).toEqual([true, true])
  expect(mayWrite(phone, '102')).toEqual([false, false])
  expect(mayWrite(other, '112')).toEqual([false, false])
})
