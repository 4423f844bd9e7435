import type { Ask, Path } from '@contract/index'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { findByPhone } from './records/account/account'
import { changeService, serve } from './records/contacts/customer'
import { asEmployee, personal } from './records/identity/identity'
import { offer } from './seed/goods'
import { newOrganisation } from './test-organisation'
import { startServer } from './testing'

let server: Awaited<ReturnType<typeof startServer>>
beforeAll(async () => void (server = await startServer()))
afterAll(() => server.app.close())

const phoneOf = ({ phone, orgCode = '' }: { phone: string; orgCode?: string }) => {
  const token = server.signIn(phone)
  return <P extends Path>(path: P, ask: Ask<P>) => server.call(path, ask, { token, orgCode })
}

test('customers see the goods of the categories that the managers have opened to them, and no others', async () => {
  const [seller, buyer, other] = [newOrganisation(), newOrganisation(), newOrganisation()]
  offer(seller.orgCode, [
    ['龙井', '绿茶', 'goods-01', 128.5, 398, 20],
    ['滇红', '红茶', 'goods-13', 88, 88, 0],
    ['盖碗', '茶杯', 'goods-02', 36, 36, 5],
  ])
  serve(asEmployee(seller.employee), asEmployee(buyer.mainManager))
  serve(asEmployee(seller.employee), personal(findByPhone(buyer.employee.phone)!))

  const manager = phoneOf(seller.subManager)
  const company = { customerType: 2, customerCode: buyer.orgCode } as const
  const shown = async (phone: ReturnType<typeof phoneOf>, myIdentyType: 1 | 2 = 2) => {
    const { data } = await phone('supply/getMySupplyByOrg', { orgCode: seller.orgCode, myIdentyType })
    const names = data.supplyGoodsList.map(({ supplyGoodsName }) => supplyGoodsName)
    return [...names, ...data.categoryList.map(({ categoryName }) => categoryName)]
  }
  const start = 'mgr/org/org-customer-category'
  expect(await shown(phoneOf(buyer.employee))).toEqual([])

  const sorts = (await manager(`${start}/listSupplySorts`, company)).data
  expect(sorts.map(({ categoryName, children }) => [categoryName, ...children])).toEqual([
    ['食品饮料', { categoryId: 101, categoryName: '茶叶', isSupply: false }],
    ['家居日用', { categoryId: 201, categoryName: '茶具水具', isSupply: false }],
  ])
  await manager(`${start}/updateSupplySorts`, { ...company, addSorts: [101, 201], delSorts: [] })
  await manager(`${start}/updateSupplySorts`, { ...company, addSorts: [101], delSorts: [201] })
  expect(await shown(phoneOf(buyer.employee))).toEqual([])
  await manager(`${start}/updateSupplySetting`, { ...company, supplyState: 1 })
  expect((await manager(`${start}/getSupplySetting`, company)).data).toEqual({
    supplyState: 1,
    supplyList: [{ categoryId: 101, categoryName: '茶叶' }],
  })
  expect(await shown(phoneOf(buyer.employee))).toEqual(['龙井', '滇红', '绿茶', '红茶'])
  expect(await shown(phoneOf({ phone: buyer.employee.phone }), 1)).toEqual([])
  expect(await shown(phoneOf(other.mainManager))).toEqual([])

  const refused = [
    await manager(`${start}/updateSupplySorts`, { ...company, addSorts: [102], delSorts: [] }),
    await manager(`${start}/getSupplySetting`, { ...company, customerCode: other.orgCode }),
    await phoneOf(seller.employee)(`${start}/updateSupplySetting`, { ...company, supplyState: 0 }),
    await phoneOf(other.mainManager)(`${start}/getSupplySetting`, company),
  ]
  expect(refused.map(({ code }) => code)).not.toContain(1)
})

test('managers see a provider as their supplier, with those who buy there', async () => {
  const [seller, buyer] = [newOrganisation(), newOrganisation()]
  offer(seller.orgCode, [['龙井', '绿茶', 'goods-01', 128.5, 398, 20]])
  const service = serve(asEmployee(seller.employee), asEmployee(buyer.mainManager))
  const { orgEmployeeNo } = seller.employee
  changeService(service, { buyers: [], supplyState: 1, supplySorts: [101] })
  const start = 'org/mgr/org-service'
  const orgServiceId = service.serviceId

  const manager = phoneOf(buyer.subManager)
  const info = async () => (await manager(`${start}/getSupplierInfo`, { orgServiceId })).data
  expect(await info()).toMatchObject({
    orgInfo: { orgCode: seller.orgCode },
    supplierContacts: [{ orgEmployeeNo, buyerList: [] }],
    supplyList: [{ supplyGoodsName: '龙井', minSellPrice: 128.5 }],
  })
  changeService(service, { buyers: [buyer.purchaseManager.orgEmployeeNo] })
  expect((await info()).supplierContacts[0]!.buyerList).toMatchObject([{ employeeName: '秦月' }])
  expect((await manager(`${start}/listSuppliers`, {})).data).toMatchObject({
    supplierList: [{ contactsId: orgServiceId, supplyTotal: 1, supplySorts: [101], buyerList: [{}] }],
    sortShowList: [{ letter: '食品饮料', sortList: [{ id: 101, name: '茶叶', number: 1 }] }],
  })
  const person = await manager(`${start}/getSupplierPersonInfo`, { orgServiceId, orgEmployeeNo })
  expect(person.data).toMatchObject({ employeeInfo: { employeeName: '叶青' }, buyerList: [{}] })

  const refused = [
    await manager(`${start}/getSupplierPersonInfo`, {
      orgServiceId,
      orgEmployeeNo: seller.mainManager.orgEmployeeNo,
    }),
    await phoneOf(buyer.purchaseManager)(`${start}/getSupplierInfo`, { orgServiceId }),
    await phoneOf(seller.mainManager)(`${start}/getSupplierInfo`, { orgServiceId }),
  ]
  expect(refused.map(({ code }) => code)).not.toContain(1)
})
