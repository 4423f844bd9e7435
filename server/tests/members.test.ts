import type { Ask, Path } from '@contract/index'
import { allOf } from '@rules/lists'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { members } from '../areas/members'
import { rights as rightsInBusinesses } from '../areas/rights'
import { channels } from '../reach'
import { findByPhone, register } from '../records/account/account'
import { applyCancel, endCancelledAccounts } from '../records/contacts/account-cancel'
import { countPending } from '../records/applying/employee-apply'
import { serve } from '../records/contacts/customer'
import { befriend } from '../records/contacts/friend'
import { leaveAll } from '../records/contacts/leaving'
import { asEmployee, personal } from '../records/identity/identity'
import { notices } from '../records/identity/notice'
import { changeEmployee, employees, findEmployee } from '../records/organisation/employee'
import { mayCall } from '../records/organisation/role'
import { newOrganisation } from './test-organisation'
import { startServer, stopClock } from './testing'

const wait = stopClock()
let server: Awaited<ReturnType<typeof startServer>>
beforeAll(async () => void (server = await startServer()))
afterAll(() => server.app.close())

type Organisation = ReturnType<typeof newOrganisation>

/** Someone who acts for an organisation, or as a person, with the commands that reach their phone. */
function phoneOf(phone: string, orgCode = '') {
  const token = server.signIn(phone)
  const heard: string[] = []
  const { userAccountNo } = findByPhone(phone)!
  channels.add(userAccountNo, { token, close() {}, send: (frame) => heard.push(JSON.parse(frame).bizSign) })
  const ask = <P extends Path>(path: P, ask: Ask<P>, files?: Record<string, string>) =>
    server.call(path, ask, { token, orgCode, files })
  return { userAccountNo, heard, ask }
}

const newPerson = (phone: string) => register({ phone, nickName: '新来的', realAuth: 1 })

/** A call for each kind of right, and who of these people may make it. */
const rights: [roles: string, path: Path, ask: (org: Organisation, teamId: string) => object][] = [
  ['main', 'mgr/org/permission/setOrgSubManager', ({ employee }) => employee],
  ['main', 'mgr/org/permission/cancleOrgSubManager', ({ employee }) => employee],
  ['main', 'mgr/org/org-employee/updateEmployeeState', ({ employee }) => ({ ...employee, state: 1 })],
  ['main', 'mgr/org/org-employee/getEmployeeAuthInfo', ({ mainManager }) => mainManager],
  ['main sub', 'mgr/org/org-employee/getEmployeeAuthInfo', ({ employee }) => employee],
  ['main', 'mgr/org/org-position/deleteEmpOrgPos', ({ mainManager }) => mainManager],
  ['main sub', 'mgr/org/org-position/deleteEmpOrgPos', ({ employee }) => employee],
  ['main sub', 'mgr/org/org-employee/queryOrgEmployee', () => ({ queryJson: '{}' })],
  ['main sub', 'mgr/org/org-employee/listApply', () => ({})],
  ['main sub', 'mgr/org/org-employee/listEmpBiz', ({ employee }) => employee],
  ['main sub', 'mgr/org/org-employee/getOrgStructure', () => ({})],
  ['main sub', 'mgr/org/org-team/getOrgTeams', () => ({})],
  ['main sub shop', 'mgr/org/org-biz-employee/getOrgBizEmployeeRelList', () => ({ orgBizType: 1 })],
  ['main sub', 'mgr/org/org-biz-employee/getOrgBizEmployeeRelList', () => ({ orgBizType: 7 })],
  [
    'main sub shop',
    'mgr/org/permission/getOrgBizEmployeePermissionList',
    ({ employee }) => ({ ...employee, orgBizType: 1 }),
  ],
  [
    'main sub',
    'mgr/org/permission/getOrgBizEmployeePermissionList',
    ({ employee }) => ({ ...employee, orgBizType: 7 }),
  ],
  ['main sub', 'mgr/org/org-biz-employee/listReceptionSelectEmployee', () => ({})],
  ['main sub', 'emp/info/getBaseOrgEmployee', ({ mainManager }) => mainManager],
  ['main sub team', 'emp/info/getBaseOrgEmployee', ({ employee }) => employee],
  ['main sub team', 'mgr/org/org-team-employee/listOrgEmployeeOutOfTeam', (_, orgTeamId) => ({ orgTeamId })],
  ['main sub team member', 'emp/team/listOrgTeamEmployee', (_, orgTeamId) => ({ orgTeamId })],
  ['main sub team member shop', 'emp/info/getMyArchive', () => ({})],
]

test('only the rights that somebody has let a call pass', async () => {
  const [org, other] = [newOrganisation(), newOrganisation()]
  const { orgCode } = org
  const main = phoneOf(org.mainManager.phone, orgCode)
  await main.ask('mgr/org/org-team/addOrgTeam', { teamName: '仓储部' })
  const { orgTeamId } = (await main.ask('mgr/org/org-team/getOrgTeams', {})).data[0]!
  const orgEmployeeCodes = [org.employee, org.stockManager].map(({ orgEmployeeNo }) => orgEmployeeNo)
  await main.ask('mgr/org/org-team-employee/addTeamMember', { orgTeamId, orgEmployeeCodes })
  const team = (await main.ask('emp/team/listOrgTeamEmployee', { orgTeamId })).data.teamEmployeeList
  await main.ask(
    'mgr/org/org-team/setManager',
    team.find(({ employeeName }) => employeeName === '叶青')!,
  )

  const suspended = phoneOf(org.supplyManager.phone, orgCode)
  await main.ask('mgr/org/org-employee/updateEmployeeState', { ...org.supplyManager, state: -2 })
  const people = {
    main,
    sub: phoneOf(org.subManager.phone, orgCode),
    team: phoneOf(org.employee.phone, orgCode),
    member: phoneOf(org.stockManager.phone, orgCode),
    shop: phoneOf(org.shopManager.phone, orgCode),
    suspended,
    stranger: phoneOf(other.mainManager.phone, orgCode),
    nobody: phoneOf(org.mainManager.phone),
  }
  for (const [roles, path, ask] of rights) {
    const passed: string[] = []
    for (const [role, { ask: call }] of Object.entries(people))
      if ((await call(path, ask(org, orgTeamId) as never)).code === 1) passed.push(role)
    expect(passed.join(' '), path).toBe(roles)
  }

  await phoneOf(other.employee.phone).ask('employee-apply/joinOrg', { orgCode })
  const { employeeApplyId: applyId } = (await main.ask('mgr/org/org-employee/listApply', {})).data[0]!
  await main.ask('mgr/org/org-position/addOrgPosition', { positionName: '店长' })
  const { orgPosList } = (await main.ask('mgr/org/org-employee/getOrgStructure', {})).data
  const orgPosId = orgPosList[0]!.orgPositionId

  // A manager elsewhere has no more power over these people and departments by naming them.
  const elsewhere = phoneOf(other.mainManager.phone, other.orgCode)
  const foreign: [Path, object][] = [
    ['mgr/org/org-employee/updateEmployeeState', { ...org.employee, state: -2 }],
    ['mgr/org/permission/setOrgSubManager', org.employee],
    ['emp/info/getBaseOrgEmployee', org.employee],
    ['mgr/org/org-employee/getEmployeeAuthInfo', org.employee],
    ['mgr/org/org-employee/addEmpBiz', { ...org.employee, bizType: 1 }],
    ['mgr/org/org-employee/agreeApply', { applyId }],
    ['mgr/org/org-employee/deleteApply', { applyId }],
    ['mgr/org/org-position/deleteOrgPos', { orgPosId }],
    ['mgr/org/org-position/updateEmpOrgPos', { ...other.employee, orgPosId }],
    ['mgr/org/org-team/deleteTeam', { orgTeamId }],
    ['mgr/org/org-team-employee/addTeamMember', { orgTeamId, orgEmployeeCodes }],
    ['mgr/org/org-team-employee/deleteTeamMember', team[0]!],
    ['employee-apply/searchNewEmployee', { orgCode, keywords: org.employee.phone }],
  ]
  for (const [path, ask] of foreign) expect((await elsewhere.ask(path, ask as never)).code, path).not.toBe(1)

  // The head of a department names its managers, and nobody in another one, whichever they say it is.
  await main.ask('mgr/org/org-team/addOrgTeam', { teamName: '财务部' })
  const finance = (await main.ask('mgr/org/org-team/getOrgTeams', {})).data[1]!
  const place = { orgTeamId: finance.orgTeamId, orgEmployeeCodes: [org.shopManager.orgEmployeeNo] }
  await main.ask('mgr/org/org-team-employee/addTeamMember', place)
  const [outside] = (await main.ask('emp/team/listOrgTeamEmployee', finance)).data.teamEmployeeList
  const inside = team.find(({ employeeName }) => employeeName === '罗石')!
  for (const path of [
    'mgr/org/org-team/setManager',
    'mgr/org/org-team/cancelManager',
    'mgr/org/org-team-employee/deleteTeamMember',
  ] as const) {
    expect((await people.team.ask(path, inside)).code, path).toBe(1)
    const disguised = { ...outside!, orgTeamId }
    expect((await people.team.ask(path, disguised)).msg, path).toBe('您没有该操作权限')
  }
})

test('without any right these calls are left to an employee, and to a person, and no others', () => {
  const { employee } = newOrganisation()
  const paths = Object.keys({ ...members, ...rightsInBusinesses })
  const open = (who?: typeof employee) => paths.filter((path) => mayCall(who, path, {}))
  const ofTheirOwn = [
    'emp/info/countEmployee',
    'emp/info/getMyEmployeeInfo',
    'emp/info/getMyArchive',
    'emp/info/updateMyEmpInfo',
    'emp/info/listMobileContacts',
    'emp/contacts/queryOrgEmployee',
    'emp/team/getOrgTeam',
    'emp/team/listOrgTeamEmployee',
    'emp/team/listMyTeams',
    'org/getOrgInfo',
    'org/getOrgReception',
  ]
  const forThemselves = [
    'org-employee/getOutsideEmployeeInfo',
    'employee-apply/checkOrgCode',
    'employee-apply/joinOrg',
    'employee-apply/searchNewEmployee',
    'employee-apply/getApplyDetail',
    'employee-apply/refuseInvite',
    'employee-apply/agreeInvite',
    'org/getOrgInfo',
    'org/getOrgReception',
    'org/getOrgQrcode',
    'org/query/getOrgByCode',
  ]
  expect(open(employee).sort()).toEqual(ofTheirOwn.sort())
  expect(open().sort()).toEqual(forThemselves.sort())
  expect(mayCall(newOrganisation().mainManager, 'no/such/line', {})).toBe(false)
})

test('who has asked to join learns that their request was removed, and can ask anew', async () => {
  const org = newOrganisation()
  const { orgCode } = org
  const manager = phoneOf(org.mainManager.phone, orgCode)
  newPerson('16600000011')
  const person = phoneOf('16600000011')
  const hasAsked = async () => (await person.ask('org/getOrgInfo', { orgCode })).data.hasAsked
  await person.ask('employee-apply/joinOrg', { orgCode })
  expect(await hasAsked()).toBe(true)
  person.heard.length = 0
  const [apply] = (await manager.ask('mgr/org/org-employee/listApply', {})).data
  await manager.ask('mgr/org/org-employee/deleteApply', { applyId: apply!.employeeApplyId })
  expect(person.heard).toEqual(['recordChanged'])
  expect(await hasAsked()).toBe(false)
  await person.ask('employee-apply/joinOrg', { orgCode })
  expect(await hasAsked()).toBe(true)
  // The managers are told of one person, not of two.
  const told = notices.filter({ identyCode: org.mainManager.orgEmployeeNo })
  expect(told.map(({ content }) => content)).toEqual(['新来的申请加入您的组织，请及时处理。'])
})

test('a person asks to join, is taken in, suspended and taken back; every phone concerned follows', async () => {
  const org = newOrganisation()
  const { orgCode } = org
  const manager = phoneOf(org.mainManager.phone, orgCode)
  newPerson('16600000001')
  const person = phoneOf('16600000001')
  for (let time = 0; time < 2; time++)
    expect(await person.ask('employee-apply/joinOrg', { orgCode, applyType: '3' })).toMatchObject({ code: 1 })
  expect(manager.heard).toEqual(['refreshOrgStructure', 'refreshNotice'])
  const [apply, ...more] = (await manager.ask('mgr/org/org-employee/listApply', {})).data
  expect([apply, more]).toMatchObject([{ nickName: '新来的', state: 0, handleTime: '' }, []])

  const { employeeApplyId: applyId } = apply!
  expect((await manager.ask('mgr/org/org-employee/agreeApply', { applyId })).code).toBe(1)
  expect((await manager.ask('mgr/org/org-employee/refuseApply', { applyId })).msg).toBe('该申请已处理')
  expect((await manager.ask('mgr/org/org-employee/getJionOrgApplyCnt', {})).data).toBe(0)
  const news = ['refreshUserData', 'refreshNotice']
  expect(person.heard).toEqual(['recordChanged', ...news])
  expect((await person.ask('employee-apply/joinOrg', { orgCode })).msg).toBe('您已加入该组织')

  const { orgEmployeeNo, imUserId } = findEmployee(person.userAccountNo, orgCode)!
  const organisations = async () => (await person.ask('org/query/getUserOrg', {})).data.length
  const chats = async () => (await person.ask('chat/im/getImIdentityLoginKey', {})).data.length
  const colleague = { myImUserId: org.employee.imUserId, targetImUserIds: [imUserId] }
  const reachable = async () =>
    (await phoneOf(org.employee.phone).ask('relation/getUserBizRelation', colleague)).data[0]!.canChat
  expect([await organisations(), await chats(), await reachable()]).toEqual([1, 2, true])

  const suspend = { orgEmployeeNo, state: -2 as const }
  await manager.ask('mgr/org/org-employee/updateEmployeeState', suspend)
  expect([await organisations(), await chats(), await reachable()]).toEqual([0, 1, false])
  expect(await person.ask('employee-apply/joinOrg', { orgCode })).toMatchObject({
    msg: '您已被该组织停职，请联系组织管理员',
  })
  await manager.ask('mgr/org/org-employee/updateEmployeeState', { ...suspend, state: 1 })
  expect([await organisations(), await chats(), await reachable()]).toEqual([1, 2, true])
  expect(person.heard).toEqual(['recordChanged', ...news, ...news, ...news])
  expect(
    await manager.ask('mgr/org/org-employee/updateEmployeeState', { ...org.mainManager, state: -2 }),
  ).toMatchObject({ msg: '不能停职主管理员' })
})

test('an invitation is answered by the invited person, once and within a week', async () => {
  const org = newOrganisation()
  const { userAccountNo } = newPerson('16600000002')
  const manager = () => phoneOf(org.subManager.phone, org.orgCode)
  const invited = () => phoneOf('16600000002')
  async function invite() {
    expect((await manager().ask('employee-apply/inviteNewEmployee', { userAccountNo })).code).toBe(1)
    const [entry] = (await invited().ask('message/getAllIdentyMessage', {})).data
    const route = entry!.messageInfoPage.records[0]!.actionEvent!.actionContent
    return { applyId: /applyId=(\d+)/.exec(route)![1]! }
  }
  const late = await invite()
  wait(7 * 24 * 3600)
  const fresh = await invite()
  const { ask } = invited()
  expect((await ask('employee-apply/getApplyDetail', late)).data).toMatchObject({ isExpiry: true })
  expect((await ask('employee-apply/agreeInvite', late)).msg).toBe('该邀请已失效')
  expect((await phoneOf(org.employee.phone).ask('employee-apply/agreeInvite', fresh)).code).toBe(0)
  expect((await ask('employee-apply/agreeInvite', fresh)).code).toBe(1)
  expect((await ask('employee-apply/refuseInvite', fresh)).msg).toBe('该邀请已处理')
  expect((await ask('employee-apply/getApplyDetail', fresh)).data).toMatchObject({
    orgInfo: { orgName: org.orgName },
    applyState: 1,
  })
  wait(7 * 24 * 3600)
  expect((await invited().ask('employee-apply/getApplyDetail', fresh)).data.isExpiry).toBe(false)
  const found = { orgCode: org.orgCode, keywords: '+86 166 0000 0002' }
  const { data } = await phoneOf(org.subManager.phone).ask('employee-apply/searchNewEmployee', found)
  expect(data.isJoinOrg).toBe(true)
})

test('what one manager changes in the staff, the other ones hear of, and who is in a department as well', async () => {
  const org = newOrganisation()
  const { orgCode, employee } = org
  const { ask } = phoneOf(org.mainManager.phone, orgCode)
  const [manager, member] = [phoneOf(org.subManager.phone), phoneOf(employee.phone)]
  const hears = async <P extends Path>(path: P, given: Ask<P>) => {
    manager.heard.length = member.heard.length = 0
    expect(await ask(path, given)).toMatchObject({ code: 1 })
    return [manager, member].map(({ heard }) => heard.includes('recordChanged'))
  }
  expect(await hears('mgr/org/org-position/addOrgPosition', { positionName: '品茶师' })).toEqual([
    true,
    false,
  ])
  expect(await hears('mgr/org/org-team/addOrgTeam', { teamName: '门店部' })).toEqual([true, false])
  const [team] = (await ask('mgr/org/org-team/getOrgTeams', {})).data
  const orgEmployeeCodes = [employee, org.stockManager].map(({ orgEmployeeNo }) => orgEmployeeNo)
  const joining = { orgTeamId: team!.orgTeamId, orgEmployeeCodes }
  expect(await hears('mgr/org/org-team-employee/addTeamMember', joining)).toEqual([true, true])
  const suspending = { ...org.stockManager, state: -2 as const }
  expect(await hears('mgr/org/org-employee/updateEmployeeState', suspending)).toEqual([true, true])
  expect(await hears('mgr/org/org-team/deleteTeam', team!)).toEqual([true, true])

  const { serviceId: orgCustomerId } = serve(asEmployee(employee), personal(newPerson('16600000009')))
  const naming = { orgCustomerId, noteName: '老客户' }
  expect(await hears('mgr/org/org-customer/setCustomerNoteName', naming)).toEqual([true, false])

  // Who runs a business follows those who work there.
  const runner = phoneOf(org.quickManager.phone)
  await ask('mgr/org/org-employee/addEmpBiz', { ...employee, bizType: 7 })
  const suspend = () => ask('mgr/org/org-employee/updateEmployeeState', { ...employee, state: -2 })
  for (const change of [() => ask('mgr/org/permission/setOrgSubManager', employee), suspend]) {
    runner.heard.length = 0
    await change()
    expect(runner.heard).toContain('recordChanged')
  }
})

test('a new front desk is told once to each colleague, and to who looks at the page of the organisation', async () => {
  const org = newOrganisation()
  const { orgCode } = org
  const [colleague, visitor] = [org.subManager, newOrganisation().employee].map(({ phone }) => phoneOf(phone))
  await visitor!.ask('org/getOrgInfo', { orgCode })
  const staff = [org.employee, org.stockManager].map(({ orgEmployeeNo }) => ({ type: 'add', orgEmployeeNo }))
  const main = phoneOf(org.mainManager.phone, orgCode)
  const set = 'mgr/org/org-biz-employee/setOrgReception'
  expect((await main.ask(set, { orgEmployeeJson: JSON.stringify(staff) })).code).toBe(1)
  expect(colleague!.heard).toEqual(['recordChanged', 'refreshUserData', 'recordChanged'])
  expect(visitor!.heard).toEqual(['recordChanged'])
  await main.ask('mgr/org/org-employee/updateEmployeeState', { ...org.employee, state: -2 })
  expect(visitor!.heard).toEqual(['recordChanged', 'recordChanged'])
  leaveAll(org.stockManager.userAccountNo)
  expect(visitor!.heard).toHaveLength(3)
})

test('positions keep their order; who loses one stands without', async () => {
  const org = newOrganisation()
  const { ask } = phoneOf(org.subManager.phone, org.orgCode)
  const structure = async () => (await ask('mgr/org/org-employee/getOrgStructure', {})).data
  const names = async () => (await structure()).orgPosList.map(({ positionName }) => positionName)
  for (const positionName of ['甲', ' 乙 ', '丙'])
    await ask('mgr/org/org-position/addOrgPosition', { positionName })
  const { orgPositionId } = (await structure()).orgPosList[2]!
  await ask('mgr/org/org-position/moveUpOrgPos', { orgPositionId })
  expect(await names()).toEqual(['甲', '丙', '乙'])
  await ask('mgr/org/org-position/moveUpOrgPos', { orgPositionId })
  expect((await ask('mgr/org/org-position/moveUpOrgPos', { orgPositionId })).code).toBe(0)
  expect(await names()).toEqual(['丙', '甲', '乙'])
  expect((await ask('mgr/org/org-position/addOrgPosition', { positionName: '甲' })).msg).toBe('该职位已存在')

  const { orgEmployeeNo } = org.employee
  await ask('mgr/org/org-position/updateEmpOrgPos', { orgEmployeeNo, orgPosId: orgPositionId })
  await ask('mgr/org/org-position/updateOrgPosName', { orgPosId: orgPositionId, posName: '店长' })
  expect(employees.get(orgEmployeeNo)!.jobName).toBe('店长')
  expect((await structure()).orgPosList[0]!.orgEmployeeList).toMatchObject([{ employeeName: '叶青' }])
  await ask('mgr/org/org-position/deleteOrgPos', { orgPosId: orgPositionId })
  expect((await structure()).noPostionEmp).toHaveLength(8)
})

test("a member's data are checked, and a save changes neither the state nor the main manager", async () => {
  const org = newOrganisation()
  const sub = phoneOf(org.subManager.phone, org.orgCode)
  const { orgEmployeeNo } = org.employee
  const { seen: _, ...saved } = (await sub.ask('emp/info/getBaseOrgEmployee', { orgEmployeeNo })).data
  const form = { ...saved, logoType: 'normal' as const, logoPath: '', state: -2 as const }
  const save = async (fields: object, files?: Record<string, string>) =>
    (await sub.ask('mgr/org/org-employee/updateEmployeeInfo', { ...form, ...fields }, files)).msg
  const done = '操作成功'
  expect([
    await save({ employeeName: ' ' }),
    await save({ employeeNo: '12a' }),
    await save({ mobilePhone: '123' }),
    await save({ email: 'a@' }),
    await save({ orgPositionId: '1' }),
    await save({ logoType: 'add' }, { empLogo: 'logo.gif' }),
    await save({ orgEmployeeNo: org.mainManager.orgEmployeeNo }),
    await save({ employeeName: ' 叶小青 ', employeeNo: '007' }),
  ]).toEqual([
    '请输入员工姓名',
    '工号只能是数字',
    '手机号格式错误',
    '邮箱格式错误',
    '该职位不存在',
    '请选择jpg或png格式的图片',
    '您没有该操作权限',
    done,
  ])
  const nameOutside = async () =>
    (await phoneOf(org.employee.phone).ask('org-employee/getOutsideEmployeeInfo', { orgEmployeeNo })).data
      .employeeName
  const names = [await nameOutside()]
  for (const outsideEmployeeName of ['叶经理', '']) {
    await save({ employeeName: '叶小青', outsideEmployeeName })
    names.push(await nameOutside())
  }
  expect(names).toEqual(['叶小青', '叶经理', '叶小青'])
  const query = { queryJson: JSON.stringify({ keywords: '小青', state: 1, bizType: null }) }
  expect((await sub.ask('mgr/org/org-employee/queryOrgEmployee', query)).data).toMatchObject([
    { employeeName: '叶小青', state: 1 },
  ])
})

test('a right in a business opens its page in the menu, and goes with the place in it', async () => {
  const org = newOrganisation()
  const manager = phoneOf(org.subManager.phone, org.orgCode)
  const { orgEmployeeNo, phone } = org.employee
  const place = { orgEmployeeNo, orgBizType: 1 }
  const goods = JSON.stringify([{ permissionId: 102, expData: '' }])
  const save = (permissionList: string, before = '') =>
    manager.ask('mgr/org/permission/saveOrgBizEmployeePermission', { ...place, permissionList, before })
  async function menu() {
    const [own] = (await phoneOf(phone).ask('org/query/getUserOrg', {})).data
    const { myOrgBizMenuPage, shopMenuPage } = own!.orgAppMenuPage
    return [
      myOrgBizMenuPage.some(({ title }) => title === '店铺'),
      shopMenuPage.flatMap(({ children }) => children!.map(({ title }) => title)).join(),
    ]
  }
  expect((await save(goods)).msg).toBe('该员工未加入该业务')
  await manager.ask('mgr/org/org-biz-employee/addOrgBizEmployee', {
    orgEmployeeNos: orgEmployeeNo,
    orgBizType: 1,
  })
  expect(await menu()).toEqual([false, ''])
  expect((await save('[{"permissionId":702}]')).msg).toBe('权限不存在')
  expect((await save(goods)).code).toBe(1)
  expect(await menu()).toEqual([true, '商品管理,全部商品,发布商品'])
  // Another manager still sees the member without any right.
  expect((await save('')).msg).toContain('刚被修改过')
  expect(await menu()).toEqual([true, '商品管理,全部商品,发布商品'])
  const tree = (await manager.ask('mgr/org/permission/getOrgBizEmployeePermissionList', place)).data
  expect(tree[0]!.children![0]).toMatchObject({ permissionId: 102, nlevelMark: '/0/101/102/', checked: true })

  // Who runs the shop keeps all rights, without losing those of their own.
  const run = { orgEmployeeNo, bizType: '1' }
  await manager.ask('mgr/org/org-employee/setBizManager', run)
  const all = (await manager.ask('mgr/org/permission/getOrgBizEmployeePermissionList', place)).data
  expect(allOf(all).every(({ checked, disabled }) => checked && disabled)).toBe(true)
  expect((await save('')).msg).toContain('拥有全部权限')
  await manager.ask('mgr/org/org-employee/cancelBizManager', run)
  expect(employees.get(orgEmployeeNo)!.permissionIdList).toEqual(['102'])

  const head = phoneOf(org.shopManager.phone, org.orgCode)
  const staff = (await head.ask('mgr/org/org-biz-employee/getOrgBizEmployeeList', place)).data
  const remove = (orgEmployeeNo: string) =>
    head.ask('mgr/org/org-biz-employee/removeOrgBizEmployee', {
      orgBizType: '1',
      orgBizEmployeeId: staff.find((one) => one.orgEmployeeNo === orgEmployeeNo)!.orgBizEmployeeId,
    })
  expect((await remove(org.shopManager.orgEmployeeNo)).msg).toBe('您没有该操作权限')
  expect((await remove(orgEmployeeNo)).code).toBe(1)
  expect(await menu()).toEqual([false, ''])
})

test('rights in a business come and go with the place in it', async () => {
  const org = newOrganisation()
  const { ask } = phoneOf(org.mainManager.phone, org.orgCode)
  const { orgEmployeeNo } = org.employee
  const place = { orgEmployeeNo, bizType: '1' }
  const list = async () => (await ask('mgr/org/org-employee/listEmpBiz', { orgEmployeeNo })).data
  const role = async () => [(await list())[0]!.employeeBizName, employees.get(orgEmployeeNo)!.shopManager]
  const names = (await list()).map(({ orgBusiness }) => orgBusiness.businessName)
  expect(names).toEqual(['店铺', '供应', '采购', '库存', '商品交易'])
  expect((await ask('mgr/org/org-employee/setBizManager', place)).msg).toBe('该员工未加入该业务')
  await ask('mgr/org/org-employee/addEmpBiz', place)
  expect(await role()).toEqual(['员工', 0])
  await ask('mgr/org/org-employee/setBizManager', place)
  expect(await role()).toEqual(['管理员', 1])
  await ask('mgr/org/org-employee/cancelBizManager', place)
  expect(await role()).toEqual(['员工', 0])
  await ask('mgr/org/org-employee/cancelEmpBiz', place)
  expect(await role()).toEqual(['未加入', 0])
})

test('who cancels the account leaves the organisations, and asks for no other', async () => {
  const org = newOrganisation()
  const { orgCode } = newOrganisation()
  await phoneOf(org.employee.phone).ask('employee-apply/joinOrg', { orgCode })
  expect(countPending(orgCode)).toBe(1)
  applyCancel(org.employee.userAccountNo)
  changeEmployee(org.employee.orgEmployeeNo, { outsideState: 1, outsideEmployeeName: '叶经理' })
  befriend(asEmployee(org.employee), asEmployee(org.mainManager))
  wait(7 * 24 * 3600)
  const manager = phoneOf(org.mainManager.phone, org.orgCode)
  endCancelledAccounts()
  expect(countPending(orgCode)).toBe(0)
  expect(manager.heard).toContain('refreshContacts')
  const rows = (await manager.ask('mgr/org/org-employee/listOrgEmployee', {})).data
  expect(rows.map(({ employeeName }) => employeeName)).not.toContain('叶青')
  expect(JSON.stringify(employees.get(org.employee.orgEmployeeNo))).not.toContain('叶')
  expect(rows).toHaveLength(7)
})

test('who has founded an organisation since they cancelled their account still runs it', () => {
  const { mainManager, employee } = newOrganisation()
  for (const { userAccountNo } of [mainManager, employee]) applyCancel(userAccountNo)
  wait(7 * 24 * 3600)
  endCancelledAccounts()
  expect(findByPhone(employee.phone)).toBeUndefined()
  expect(findByPhone(mainManager.phone)).toMatchObject({ cancelState: 0 })
  expect(employees.get(mainManager.orgEmployeeNo)).toMatchObject({ state: 1, mainManager: 1 })
})
