import type { ProviderSearch } from '@contract/providers'
import { frontDesk } from '@rules/businesses'
import { afterAll, expect, test } from 'vitest'
import { send } from '../im/messages'
import { findByPhone } from '../records/account/account'
import { serve } from '../records/contacts/customer'
import { asEmployee, personal } from '../records/identity/identity'
import { employees } from '../records/organisation/employee'
import { chatBetween } from '../records/relation/relation'
import { samplePhones } from '../seed/phones'
import { changeGoods, goods } from '../records/trade/goods/goods'
import { sell } from '../seed/goods'
import { newOrganisation } from './test-organisation'
import { startServer } from './testing'

const server = await startServer()
afterAll(() => server.app.close())

const sorts = 'serviceProvider/personalServiceProviderSort'
const token = server.signIn(samplePhones.person)
const any: ProviderSearch = { keyword: '', professionId: '', areaIds: [], marketIds: [] }
const find = async (conditions: Partial<ProviderSearch>, pageNo = 1) =>
  (
    await server.call(
      `${sorts}/searchServiceProvider`,
      { ...any, ...conditions, pageNo, pageSize: 10, findType: 'findAll' },
      { token },
    )
  ).data

test('organisations are found by words, trade, branch, cities and markets, page by page', async () => {
  const place = { professionId: '0103', cityAreaId: '510100', marketId: '11', orgDesc: '专营Szechuan花椒' }
  const { orgCode } = newOrganisation(place)
  const other = newOrganisation({ ...place, professionId: '0201', cityAreaId: '330100', marketId: '9' })
  const codes = async (conditions: Partial<ProviderSearch>) =>
    (await find({ keyword: 'szechuan', ...conditions })).records.map((match) => match.orgCode)

  expect(await codes({})).toEqual([orgCode, other.orgCode])
  const [all] = (await server.call('profession/getQuickTradeProfessionList', {}, { token })).data
  expect(await codes({ professionId: all!.professionId })).toEqual([orgCode, other.orgCode])
  expect(await codes({ professionId: '01' })).toEqual([orgCode])
  expect(await codes({ professionId: '0201' })).toEqual([other.orgCode])
  expect(await codes({ areaIds: ['110100', '330100'] })).toEqual([other.orgCode])
  expect(await codes({ areaIds: ['510100', '330100'], marketIds: ['11'] })).toEqual([orgCode])
  expect(await codes({ keyword: "%' OR 1" })).toEqual([])

  const first = await find({ professionId: '01' })
  const last = await find({ professionId: '01' }, first.pages)
  expect(first.pages).toBeGreaterThan(2)
  expect(new Set([...first.records, ...last.records].map((match) => match.orgCode)).size).toBe(
    10 + (first.total % 10 || 10),
  )
})

test('an organisation is found by the names and the categories of what it offers', async () => {
  const { orgCode } = newOrganisation({ cityAreaId: '520100' })
  sell(orgCode, [['粗陶手作', '茶杯', 'goods-05', 88, 88, 2]])
  const codes = async (keyword: string) =>
    (await find({ keyword, areaIds: ['520100'] })).records.map((match) => match.orgCode)
  for (const keyword of ['手作', '茶杯']) expect(await codes(keyword), keyword).toEqual([orgCode])
  const { goodsCode } = goods.newest({ orgCode }, 1)[0]!
  changeGoods(goodsCode, { state: 0 })
  expect(await codes('手作')).toEqual([])
})

test('a match tells whom to ask, and who sells once the organisation serves', async () => {
  const { orgCode, orgName, mainManager, quickManager } = newOrganisation()
  const match = async () => (await find({ keyword: orgName })).records[0]
  const stranger = { orgServiceId: '', employeeImUserId: mainManager.imUserId, orgReceptionList: [] }
  expect(await match()).toMatchObject({ orgCode, mainManagerEmpNo: mainManager.orgEmployeeNo, ...stranger })

  const zhou = personal(findByPhone(samplePhones.person)!)
  const { serviceId } = serve(asEmployee(quickManager), zhou)
  expect(await match()).toMatchObject({
    orgServiceId: serviceId,
    quickShowSell: true,
    customerManagerCode: quickManager.orgEmployeeNo,
    employeeImUserId: quickManager.imUserId,
  })
})

test('who sits at the front desk is offered to colleagues, and not to themselves', async () => {
  const { orgCode, orgName, employee, subManager } = newOrganisation()
  employees.change(employee.orgEmployeeNo, { bizTypes: [frontDesk] })
  const reception = async ({ phone }: typeof employee) => {
    const search = { ...any, keyword: orgName, pageNo: 1, pageSize: 10 }
    const options = { token: server.signIn(phone), orgCode }
    const { data } = await server.call('emp/empServiceSort/searchServiceProvider', search, options)
    return data.records[0]!.orgReceptionList
  }
  expect(await reception(subManager)).toMatchObject([{ orgEmployeeNo: employee.orgEmployeeNo }])
  expect(await reception(employee)).toEqual([])
  // Its own page tells of all who sit there.
  const options = { token: server.signIn(employee.phone), orgCode }
  const { data } = await server.call('org/getOrgReception', { orgCode, myIdentyType: 2 }, options)
  expect(data.orgEmployeeList).toMatchObject([{ orgEmployeeNo: employee.orgEmployeeNo }])
})

test('a saved search finds own providers alone, and opens with what it looks for', async () => {
  const call = <Path extends 'saveOrgServiceUseSort' | 'listChildSort' | 'searchServiceProviderBySort'>(
    path: Path,
    ask: Parameters<typeof server.call<`${typeof sorts}/${Path}`>>[1],
  ) => server.call(`${sorts}/${path}`, ask, { token })
  await call('saveOrgServiceUseSort', { sortName: '干杂批发' })
  expect(await call('saveOrgServiceUseSort', { sortName: ' 干杂批发' })).toMatchObject({
    msg: '该分类已存在',
  })
  const { data: tree } = await server.call(`${sorts}/listOrgServiceUseSort`, {}, { token })
  const pId = tree[0]!.orgServiceUseSortId
  const search = { professionId: '0103', areaId: '510100', marketIds: '11,5' }
  await call('saveOrgServiceUseSort', { pId, sortName: '胡椒', ...search })

  expect((await call('listChildSort', { pId, keyword: '花' })).data).toEqual([])
  const [saved] = (await call('listChildSort', { pId, keyword: '胡椒' })).data
  expect(saved).toMatchObject({ professionName: '食品生鲜', marketNames: '蜀南香料市场,锦江服饰广场' })

  const { orgServiceUseSortId } = saved!
  const renamed = { orgServiceUseSortId, sortName: '白胡椒' }
  await server.call(`${sorts}/updateSortName`, renamed, { token })

  const [served] = ['白胡椒批发', '白胡椒零售'].map((orgDesc) =>
    newOrganisation({ orgDesc, professionId: '0103', cityAreaId: '510100', marketId: '11' }),
  )
  serve(asEmployee(served!.mainManager), personal(findByPhone(samplePhones.person)!))
  const { data } = await call('searchServiceProviderBySort', { orgServiceUseSortId })
  expect(data).toMatchObject({ keyword: '白胡椒', professionName: '食品生鲜', ...search })
  expect(data.orgList.map(({ orgCode }) => orgCode)).toEqual([served!.orgCode])
})

test('who may add no service providers for the organisation adds none, neither by asking nor by a code', async () => {
  const { employee, orgCode } = newOrganisation()
  employees.change(employee.orgEmployeeNo, { addServiceProvider: 0 })
  const { orgEmployeeNo } = newOrganisation().employee
  const options = { token: server.signIn(employee.phone), orgCode }
  const ask = { spEmpCode: orgEmployeeNo }
  expect([
    await server.call('friends/addOrgServiceEmpApply', { targetEmpCode: orgEmployeeNo }, options),
    await server.call('emp/service-provider/addServiceProviderApplyByEmp', ask, options),
  ]).toMatchObject([{ msg: '您没有添加服务商的权限' }, { msg: '您没有添加服务商的权限' }])
})

test('anybody may ask the front desk, which may write to those alone who did', () => {
  const { employee, mainManager } = newOrganisation()
  const asker = newOrganisation().employee
  const may = (from: typeof employee, to: typeof employee) =>
    chatBetween(asEmployee(from), asEmployee(to)).canChat
  expect([may(asker, mainManager), may(mainManager, asker), may(asker, employee)]).toEqual([
    true,
    false,
    false,
  ])
  const message = { ID: 'question-1', type: 'text', payload: { text: '有花椒吗' }, cloudCustomData: '' }
  send(asker.imUserId, { ...message, to: mainManager.imUserId } as Parameters<typeof send>[1])
  expect(may(mainManager, asker)).toBe(true)
})
