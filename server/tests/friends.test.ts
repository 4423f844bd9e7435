import type { Ask, Path } from '@contract/index'
import { frontDesk } from '@rules/businesses'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { send } from '../im/messages'
import { channels } from '../reach'
import { findByPhone } from '../records/account/account'
import { serve, services } from '../records/contacts/customer'
import { befriend, part } from '../records/contacts/friend'
import { friendsApplies } from '../records/contacts/friends-apply'
import { applies } from '../records/contacts/service-wish'
import { asEmployee, identityOf, personal } from '../records/identity/identity'
import { notify } from '../records/identity/notice'
import { changeEmployee, employees } from '../records/organisation/employee'
import { relationOf } from '../records/relation/relation'
import { addServiceStaff, removeServiceStaff, shopWith } from '../records/trade/shop'
import { samplePhones } from '../seed/phones'
import { newOrganisation } from './test-organisation'
import { startServer } from './testing'

let server: Awaited<ReturnType<typeof startServer>>
beforeAll(async () => void (server = await startServer()))
afterAll(() => server.app.close())

interface Whose {
  phone: string
  orgCode?: string
  orgEmployeeNo?: string
}

/** A phone of someone who acts for an organisation, or as a person, with the commands that reach it. */
function phoneOf({ phone, orgCode = '', orgEmployeeNo = '' }: Whose) {
  const { userAccountNo } = findByPhone(phone)!
  const token = server.signIn(phone)
  const heard: string[] = []
  channels.add(userAccountNo, {
    token,
    close() {},
    send(frame) {
      const { bizSign, bizParam } = JSON.parse(frame)
      heard.push([bizSign, ...(bizParam?.types ?? [])].join(' '))
    },
  })
  const ask = <P extends Path>(path: P, ask: Ask<P>) => server.call(path, ask, { token, orgCode })
  return {
    heard,
    ask,
    myIdentyType: orgCode ? (2 as const) : (1 as const),
    target: orgCode
      ? { targetIdentyType: 2 as const, targetIdentyCode: orgEmployeeNo }
      : { targetIdentyType: 1 as const, targetIdentyCode: userAccountNo },
    /** The one friend that the identity has. */
    async contact() {
      const path = orgCode ? 'friends/queryEmpContacts' : 'friends/queryPersonalContacts'
      const { letterGroupFriendsList } = (await ask(path, {})).data
      return letterGroupFriendsList.flatMap(({ list }) => list).find(({ friendsId }) => friendsId)
    },
  }
}
type Phone = ReturnType<typeof phoneOf>

const application = (from: Phone, to: Phone): Ask<'friends-apply/addFriendsApply'> => ({
  myIdentyType: from.myIdentyType,
  ...to.target,
  applySource: 1,
  note: '我是叶青',
  noteName: '老方',
  addService: 1,
  addCustomer: 1,
})

test('an employee and a person become friends, customer and provider, rename and part again', async () => {
  const org = newOrganisation()
  const [seller, buyer] = [phoneOf(org.employee), phoneOf({ phone: org.shopManager.phone })]
  expect(await seller.ask('friends-apply/addFriendsApply', application(seller, buyer))).toMatchObject({
    code: 1,
  })
  expect(buyer.heard).toEqual(['refreshContacts REFRESH_IDENTY_CONTACTS_APPLY'])

  const [apply] = (await buyer.ask('friends-apply/queryReceiveApply', { identyType: 1 })).data
  // A person is nobody's service provider.
  expect(apply).toMatchObject({
    note: '我是叶青',
    state: 0,
    readState: 0,
    addCustomer: 1,
    addServiceProvider: 0,
  })
  await buyer.ask('friends-apply/setApplyRead', { identyType: 1 })
  const sent = (await seller.ask('friends-apply/querySendApply', { identyType: 2 })).data
  expect(sent).toMatchObject([{ readState: 0 }])
  const group = (await buyer.ask('contacts-group/addGroup', { groupName: ' 茶友 ', groupType: 1 })).data
  const { friendsApplyId: applyId } = apply!
  const answer = { applyId, noteName: '小叶', groupId: group.contactsGroupId }
  for (let time = 0; time < 2; time++)
    expect(await buyer.ask('friends-apply/agreeApply', answer)).toMatchObject({ code: 1 })

  expect(seller.heard).toEqual(
    expect.arrayContaining(['refreshContacts REFRESH_IDENTY_CONTACTS', 'refreshBizRelation']),
  )
  const friend = { showName: '小叶', contactsGroupId: group.contactsGroupId, orgServiceState: 1 }
  expect(await buyer.contact()).toMatchObject(friend)
  expect(await seller.contact()).toMatchObject({ showName: '老方', orgCustomerState: 1, orgServiceState: 0 })
  const relation = { myIdentyType: seller.myIdentyType, ...buyer.target }
  expect((await seller.ask('user-info/getIdentyContacts', relation)).data).toMatchObject({
    customer: true,
    showChat: true,
    showAddFriends: false,
    showAddCustomer: false,
    customerManageUrl: expect.stringContaining('/emp/emp-customer/customer-info/personal/'),
  })

  await buyer.ask('contacts-group/delGroup', { groupId: group.contactsGroupId })
  expect(await buyer.contact()).toMatchObject({ contactsGroupId: '' })
  await seller.ask('chat/chat-config/updateNoteName', { ...relation, noteName: '' })
  expect(await seller.contact()).toMatchObject({ noteName: '', showName: '方圆' })

  const { friendsId } = (await buyer.contact())!
  await buyer.ask('friends/delFriends', { friendsId })
  expect([await buyer.contact(), await seller.contact()]).toEqual([undefined, undefined])
})

test('of two who have applied to each other, one accepts, and nothing waits for the other', async () => {
  const org = newOrganisation()
  const [one, other] = [phoneOf(org.employee), phoneOf({ phone: org.shopManager.phone })]
  await one.ask('friends-apply/addFriendsApply', application(one, other))
  await other.ask('friends-apply/addFriendsApply', application(other, one))
  const [apply] = (await other.ask('friends-apply/queryReceiveApply', { identyType: 1 })).data
  await other.ask('friends-apply/agreeApply', { applyId: apply!.friendsApplyId, noteName: '', groupId: null })
  const received = (await one.ask('friends-apply/queryReceiveApply', { identyType: 2 })).data
  expect(received).toMatchObject([{ state: 1, readState: 1 }])
})

test('what a person reads, answers or names on one phone, the others hear of', async () => {
  const org = newOrganisation()
  const [one, other] = [phoneOf(org.employee), phoneOf({ phone: org.shopManager.phone })]
  notify(personal(findByPhone(org.shopManager.phone)!), { title: '通知', content: '新通知' })
  await one.ask('friends-apply/addFriendsApply', { ...application(one, other), noteName: '' })
  expect(one.heard).toEqual(['recordChanged'])
  const [apply] = (await other.ask('friends-apply/queryReceiveApply', { identyType: 1 })).data
  const [applies, contacts] = ['_APPLY', ''].map((what) => `refreshContacts REFRESH_IDENTY_CONTACTS${what}`)
  const steps: [Path, object, string[]][] = [
    ['message/readAccountMessage', {}, ['refreshNotice']],
    ['message/readAccountMessage', {}, []],
    ['friends-apply/setApplyRead', { identyType: 1 }, [applies!]],
    [
      'friends-apply/agreeApply',
      { applyId: apply!.friendsApplyId, noteName: '', groupId: null },
      [applies!, contacts!],
    ],
    [
      'chat/chat-config/updateNoteName',
      { myIdentyType: 1, ...one.target, noteName: '老叶' },
      [contacts!, 'refreshBizRelation'],
    ],
    ['friends-apply/delApply', { applyId: apply!.friendsApplyId }, [applies!]],
    ['contacts-group/addGroup', { groupType: 1, groupName: '茶友' }, [contacts!]],
  ]
  for (const [path, ask, heard] of steps) {
    other.heard.length = 0
    expect(await other.ask(path, ask as never)).toMatchObject({ code: 1 })
    expect(other.heard, path).toEqual(heard.length ? expect.arrayContaining(heard) : [])
  }
})

test('colleagues are among the contacts of an employee, who hears when one comes or goes', async () => {
  const org = newOrganisation()
  const { orgCode } = org
  const [manager, employee] = [phoneOf(org.mainManager), phoneOf(org.employee)]
  const card = { myIdentyType: 2 as const, ...phoneOf(org.shopManager).target }
  const { showAddFriends, showChat } = (await employee.ask('user-info/getIdentyContacts', card)).data
  expect([showAddFriends, showChat]).toEqual([false, true])
  const newcomer = phoneOf({ phone: newOrganisation().employee.phone })
  await manager.ask('friends-apply/addFriendsApply', application(manager, employee))
  const [apply] = (await employee.ask('friends-apply/queryReceiveApply', { identyType: 2 })).data
  const answer = { applyId: apply!.friendsApplyId, noteName: '', groupId: null }
  await employee.ask('friends-apply/agreeApply', answer)
  const colleagues = async () => {
    const { letterGroupFriendsList } = (await employee.ask('friends/queryEmpContacts', {})).data
    return letterGroupFriendsList.flatMap(({ list }) => list.map(({ showName }) => showName)).join()
  }
  expect(await colleagues()).toBe('方圆,顾明,梁宏,罗石,秦月,唐捷,许静')

  await newcomer.ask('employee-apply/joinOrg', { orgCode })
  const { employeeApplyId: applyId } = (await manager.ask('mgr/org/org-employee/listApply', {})).data[0]!
  const quick = { ...org.quickManager, state: -2 as const }
  for (const [change, names] of [
    [
      () => manager.ask('mgr/org/org-employee/agreeApply', { applyId }),
      '方圆,顾明,梁宏,罗石,秦月,唐捷,许静,叶青',
    ],
    [
      () => manager.ask('mgr/org/org-employee/updateEmployeeState', quick),
      '方圆,顾明,梁宏,罗石,秦月,许静,叶青',
    ],
  ] as const) {
    employee.heard.length = 0
    await change()
    expect(employee.heard).toContain('refreshContacts REFRESH_IDENTY_CONTACTS')
    expect(await colleagues()).toBe(names)
  }
})

test('nobody touches what belongs to others', async () => {
  const org = newOrganisation()
  const [one, other] = [phoneOf(org.employee), phoneOf(org.shopManager)]
  const stranger = phoneOf({ phone: org.quickManager.phone })
  await one.ask('friends-apply/addFriendsApply', application(one, other))
  const [apply] = (await other.ask('friends-apply/queryReceiveApply', { identyType: 2 })).data
  const agree = { applyId: apply!.friendsApplyId, noteName: '', groupId: null }
  const foreign = (await stranger.ask('contacts-group/addGroup', { groupName: '同学', groupType: 1 })).data

  const refusals: [Phone, Path, object, string][] = [
    [stranger, 'friends-apply/getFriendsApply', agree, '该申请不存在'],
    [stranger, 'friends-apply/agreeApply', agree, '该申请不存在'],
    [one, 'friends-apply/agreeApply', agree, '该申请不存在'],
    [other, 'friends-apply/agreeApply', { ...agree, groupId: foreign.contactsGroupId }, '分组不存在'],
    [other, 'contacts-group/delGroup', { groupId: foreign.contactsGroupId }, '分组不存在'],
    [other, 'contacts-group/addGroup', { groupName: '大客户', groupType: 4 }, '您没有该操作权限'],
    [one, 'friends-apply/addFriendsApply', application(one, one), '不能添加自己'],
  ]
  for (const [phone, path, ask, msg] of refusals)
    expect(await phone.ask(path, ask as never), path).toMatchObject({ data: null, msg })

  await other.ask('friends-apply/agreeApply', agree)
  const { friendsId } = (await other.contact())!
  expect(await stranger.ask('friends/delFriends', { friendsId })).toMatchObject({ msg: '该好友不存在' })
  expect(await one.ask('friends-apply/addFriendsApply', application(one, other))).toMatchObject({
    msg: '对方已是您的联系人',
  })
})

test('an address book is read as phones send it, whatever the names hold', async () => {
  const org = newOrganisation()
  const { ask } = phoneOf({ phone: org.employee.phone })
  const entries = [
    { name: '%老王 & #1"', numbers: [org.shopManager.phone, '13999999999'] },
    { name: '☆', numbers: [org.quickManager.phone] },
  ]
  const found = await ask('friends-apply/listMobileContacts', {
    mobileContacts: encodeURI(JSON.stringify(entries)),
  })
  expect(
    found.data.map(({ letter, list }) => [letter, ...list.map(({ name, phone }) => name + phone)]),
  ).toEqual([['well', `%老王 & #1"${org.shopManager.phone}`, `☆${org.quickManager.phone}`]])
})

test('customer and provider are one relation: who serves and who buys see it in their own books', async () => {
  const [tea, shop] = [newOrganisation(), newOrganisation({ orgName: 'Tomson贸易' })]
  const [manager, waiter] = [phoneOf(tea.mainManager), phoneOf(tea.employee)]
  const [buyer, other] = [phoneOf(shop.employee), phoneOf(shop.quickManager)]
  const customers = async (phone: Phone, keywords = '') =>
    (await phone.ask('emp/customer/queryCustomerOfEmp', { keywords, groupId: null, customerType: null })).data
      .length
  const providers = async (phone: Phone) =>
    (await phone.ask('emp/service-provider/listOrgService', {})).data.serviceList.length

  const spEmpCode = tea.mainManager.orgEmployeeNo
  await buyer.ask('emp/service-provider/addServiceProviderApplyByEmp', { spEmpCode })
  expect(manager.heard).toContain('updateOrgBusinessCount')
  const [apply] = (await manager.ask('emp/customer/listApplyCustomer', {})).data
  const decision = { customerApplyId: apply!.orgCustomerApplyId }
  expect(await waiter.ask('emp/customer/agreeCustomerApply', decision)).toMatchObject({ msg: '该申请不存在' })
  expect(await manager.ask('emp/customer/agreeCustomerApply', decision)).toMatchObject({ code: 1 })
  expect(await manager.ask('emp/customer/refuseCustomerApply', decision)).toMatchObject({
    msg: '该申请已处理',
  })
  expect([await customers(manager), await customers(waiter)]).toEqual([1, 0])
  expect([await customers(manager, ' tomson'), await customers(manager, 'tomsen')]).toEqual([1, 0])
  expect([await providers(buyer), await providers(other)]).toEqual([1, 0])
  const all = await other.ask('emp/service-provider/queryOrgService', { keywords: '' })
  expect(all.data.map(({ orgName }) => orgName)).toEqual([tea.orgName])

  const { orgCustomerId } = (await manager.ask('mgr/org/org-customer/listOrgCustomer', {})).data
    .customerList[0]!
  const asked = { orgCustomerId }
  expect(await waiter.ask('emp/customer/getOrgCustomer', asked)).toMatchObject({
    msg: '该客户由其他同事负责',
  })
  const staff = (type: string, { orgEmployeeNo }: { orgEmployeeNo: string }) => ({
    ...asked,
    orgEmployeeJson: JSON.stringify([{ type, orgEmployeeNo }]),
  })
  const set = 'mgr/org/org-customer/setCustomerService'
  expect(await manager.ask(set, staff('add', shop.employee))).toMatchObject({ msg: '该员工不存在' })
  waiter.heard.length = 0
  await manager.ask(set, staff('add', tea.employee))
  expect(waiter.heard).toEqual(['refreshContacts REFRESH_IDENTY_CONTACTS', 'refreshBizRelation'])
  const detail = (await waiter.ask('emp/customer/getOrgCustomer', asked)).data
  expect(detail.empListOfCus.map((one) => [one.employeeName, one.customerManager])).toEqual([
    ['梁宏', 1],
    ['叶青', 0],
  ])
  expect(detail.empListOfServ.map((one) => one.employeeName)).toEqual(['叶青'])
  waiter.heard.length = 0
  const renamed = {
    logoType: 'normal',
    logoPath: '',
    employeeName: '叶红',
    mobilePhone: '',
    email: '',
  } as const
  expect((await buyer.ask('emp/info/updateMyEmpInfo', renamed)).code).toBe(1)
  expect(waiter.heard).toContain('refreshContacts REFRESH_IDENTY_CONTACTS')

  await manager.ask('mgr/org/org-customer/deleteCustomer', asked)
  expect([await customers(waiter), await providers(buyer)]).toEqual([0, 0])
})

test('colleagues who chat with a customer of somebody else learn what it is called, and that it is none any more', async () => {
  const org = newOrganisation()
  const person = findByPhone(newOrganisation().employee.phone)!
  const { serviceId: orgCustomerId } = serve(asEmployee(org.employee), personal(person))
  const [manager, colleague] = [phoneOf(org.mainManager), phoneOf(org.subManager)]
  const message = { ID: 'question-1', type: 'text', payload: { text: '在吗' }, cloudCustomData: '' } as const
  send(org.subManager.imUserId, { ...message, to: person.imUserId })
  await manager.ask('mgr/org/org-customer/setCustomerNoteName', { orgCustomerId, noteName: '老客户' })
  expect(colleague.heard).toContain('refreshBizRelation')
  colleague.heard.length = 0
  await manager.ask('mgr/org/org-customer/deleteCustomer', { orgCustomerId })
  expect(colleague.heard).toContain('refreshBizRelation')
})

test('a customer whose manager is suspended reaches who runs the organisation, who is told to name another one', async () => {
  const [org, buyers] = [newOrganisation(), newOrganisation()]
  const [manager, buyer] = [phoneOf(org.mainManager), phoneOf(buyers.employee)]
  const { serviceId: orgServiceId } = serve(asEmployee(org.employee), asEmployee(buyers.employee))
  const seen = async () => {
    const { customerList } = (await manager.ask('mgr/org/org-customer/listOrgCustomer', {})).data
    const { empListOfCus } = (await buyer.ask('emp/service-provider/getOrgService', { orgServiceId })).data
    return [customerList[0]!.unassigned, empListOfCus.map(({ employeeName }) => employeeName).join()]
  }
  expect(await seen()).toEqual([0, '叶青'])
  const suspend = { ...org.employee, state: -2 as const }
  await manager.ask('mgr/org/org-employee/updateEmployeeState', suspend)
  expect(await seen()).toEqual([1, '梁宏,叶青'])
  expect(await notices(manager)).toEqual(['请重新分配客户经理'])
  const [orgCustomerId, orgEmployeeCode] = [orgServiceId, org.subManager.orgEmployeeNo]
  await manager.ask('mgr/org/org-customer/setCustomerManager', { orgCustomerId, orgEmployeeCode })
  expect(await seen()).toEqual([0, '许静'])
})

test('who is in a talk with somebody who answers for a shop no longer learns who does by now', () => {
  const { shopCode, shopManager, subManager } = newOrganisation()
  const person = findByPhone(newOrganisation().employee.phone)!
  const message = { ID: 'question-2', type: 'text', payload: { text: '在吗' }, cloudCustomData: '' } as const
  send(person.imUserId, { ...message, to: shopManager.imUserId })
  addServiceStaff(shopWith(shopCode), [subManager])
  removeServiceStaff(shopWith(shopCode), shopManager.orgEmployeeNo)
  const seen = () => relationOf(personal(person), asEmployee(shopManager))
  expect(seen()).toMatchObject({ canChat: false, contact: '许静' })
  changeEmployee(shopManager.orgEmployeeNo, { state: -2 })
  expect(seen()).toMatchObject({ canChat: false, standIn: '许静' })
})

test('who was taken out of the contacts of an employee is sent to no colleague of theirs', () => {
  const { employee } = newOrganisation()
  const person = findByPhone(newOrganisation().employee.phone)!
  const [mine, friend] = [personal(person), asEmployee(employee)]
  befriend(mine, friend)
  const message = { ID: 'question-3', type: 'text', payload: { text: '在吗' }, cloudCustomData: '' } as const
  send(person.imUserId, { ...message, to: employee.imUserId })
  part(friend, mine)
  expect(relationOf(mine, friend)).toMatchObject({ canChat: false, contact: '' })
})

test('who was taken out of the customers of an organisation is sent to nobody there', async () => {
  const { employee, mainManager } = newOrganisation()
  const person = findByPhone(newOrganisation().employee.phone)!
  const [mine, provider] = [personal(person), asEmployee(employee)]
  const { serviceId: orgCustomerId } = serve(provider, mine)
  const message = { ID: 'question-4', type: 'text', payload: { text: '在吗' }, cloudCustomData: '' } as const
  send(person.imUserId, { ...message, to: employee.imUserId })
  await phoneOf(mainManager).ask('mgr/org/org-customer/deleteCustomer', { orgCustomerId })
  expect(relationOf(mine, provider)).toMatchObject({ canChat: false, contact: '' })
})

test('what an employee was asked for, and has asked, who runs the organisation goes on with', async () => {
  const [org, other] = [newOrganisation(), newOrganisation()]
  const [manager, employee] = [phoneOf(org.mainManager), phoneOf(org.employee)]
  const [asker, invited] = [other.employee, other.quickManager].map(({ phone }) => phoneOf({ phone }))
  const { orgEmployeeNo: spEmpCode } = org.employee
  await asker!.ask('customer-apply/addServiceProviderApplyByPerson', { spEmpCode })
  const { targetIdentyCode: customerPersonCode } = invited!.target
  await employee.ask('emp/customer/addCustomerApply', { customerType: 1, customerPersonCode })
  const offer = { customerType: 2 as const, customerPersonCode: spEmpCode }
  await phoneOf(other.mainManager).ask('emp/customer/addCustomerApply', offer)
  const provider = phoneOf(other.subManager)
  const sought = { spEmpCode: other.subManager.orgEmployeeNo }
  await employee.ask('emp/service-provider/addServiceProviderApplyByEmp', sought)
  // What has run out stays where it is, and so does what the manager has asked for as a person.
  const late = phoneOf({ phone: other.stockManager.phone })
  await late.ask('customer-apply/addServiceProviderApplyByPerson', { spEmpCode })
  await late.ask('friends-apply/addFriendsApply', application(late, employee))
  applies.change(applies.newest({ providerCode: spEmpCode }, 1)[0]!.orgCustomerApplyId, { time: 0 })
  const [old] = friendsApplies.newest({ targetIdentyCode: spEmpCode }, 1)
  friendsApplies.change(old!.friendsApplyId, { time: 0 })
  const asPerson = phoneOf({ phone: org.mainManager.phone })
  await asPerson.ask('friends-apply/addFriendsApply', application(asPerson, employee))
  await asPerson.ask('customer-apply/addServiceProviderApplyByPerson', { spEmpCode })

  const suspend = { ...org.employee, state: -2 as const }
  await manager.ask('mgr/org/org-employee/updateEmployeeState', suspend)
  const [wish, ...others] = (await manager.ask('emp/customer/listApplyCustomer', {})).data
  expect(others).toEqual([])
  expect((await manager.ask('friends-apply/queryReceiveApply', { identyType: 2 })).data).toEqual([])
  const [given] = (await manager.ask('emp/service-provider/listApplyServiceProvider', {})).data
  const [invitation] = (await invited!.ask('customer-apply/listUnHandleCustomerApplyOfPersonal', {})).data
  const [seeker] = (await provider.ask('emp/customer/listApplyCustomer', {})).data
  for (const [phone, path, apply] of [
    [manager, 'emp/customer/agreeCustomerApply', wish],
    [manager, 'emp/service-provider/agreeServiceApply', given],
    [invited!, 'customer-apply/agreePersonalCustomerApply', invitation],
    [provider, 'emp/customer/agreeCustomerApply', seeker],
  ] as const) {
    const id = apply!.orgCustomerApplyId
    expect(await phone.ask(path, { applyId: id, customerApplyId: id }), path).toMatchObject({ code: 1 })
  }
  const { orgEmployeeNo } = org.mainManager
  expect(services.filter({ orgCode: org.orgCode })).toMatchObject(Array(2).fill({ manager: orgEmployeeNo }))
  expect(services.filter({ customerCode: org.orgCode })).toMatchObject([{ buyers: [orgEmployeeNo] }])
})

/** The titles of an identity's notices, the newest first. */
async function notices({ ask, myIdentyType }: Phone) {
  const path = myIdentyType === 2 ? 'emp/message/queryEmpMessage' : 'message/getMyMessagePage'
  return (await ask(path, {})).data.messageInfoPage.records.map(({ title }) => title)
}

test('what was asked for counts only as far as both may still do it', async () => {
  const [tea, shop] = [newOrganisation(), newOrganisation()]
  const [seller, buyer] = [phoneOf(tea.employee), phoneOf(shop.employee)]
  const change = (who: typeof tea.employee, fields: object) => employees.change(who.orgEmployeeNo, fields)

  const spEmpCode = tea.employee.orgEmployeeNo
  await buyer.ask('emp/service-provider/addServiceProviderApplyByEmp', { spEmpCode })
  await buyer.ask('friends-apply/addFriendsApply', application(buyer, seller))
  const [wish] = (await seller.ask('emp/customer/listApplyCustomer', {})).data
  const [friendship] = (await seller.ask('friends-apply/queryReceiveApply', { identyType: 2 })).data
  const decision = { customerApplyId: wish!.orgCustomerApplyId }
  const agree = { applyId: friendship!.friendsApplyId, noteName: '', groupId: null }

  const since: [who: typeof tea.employee, now: object, before: object, msg: string][] = [
    [shop.employee, { state: -2 }, { state: 1 }, '对方已停职或注销，暂时无法添加'],
    [shop.employee, { addServiceProvider: 0 }, { addServiceProvider: 1 }, '客户的员工没有添加服务商的权限'],
    [tea.employee, { addCustomer: 0 }, { addCustomer: 1 }, '服务商的员工没有添加客户的权限'],
  ]
  for (const [who, now, before, msg] of since) {
    change(who, now)
    expect(await seller.ask('emp/customer/agreeCustomerApply', decision)).toMatchObject({ code: 0, msg })
    if ('state' in now)
      expect(await seller.ask('friends-apply/agreeApply', agree)).toMatchObject({ code: 0, msg })
    change(who, before)
  }

  // Friends they become all the same; of what was asked for besides, only what is still allowed.
  change(tea.employee, { addCustomer: 0 })
  expect((await seller.ask('friends-apply/agreeApply', agree)).code).toBe(1)
  expect(await seller.contact()).toMatchObject({ orgCustomerState: 0, orgServiceState: 1 })
  change(tea.employee, { addCustomer: 1 })
  expect((await seller.ask('emp/customer/agreeCustomerApply', decision)).code).toBe(1)
  expect(await seller.contact()).toMatchObject({ orgCustomerState: 1 })
  expect(await notices(buyer)).toEqual(['服务商申请已通过', '联系人申请已通过'])

  change(shop.quickManager, { state: -2 })
  const suspended = { targetIdentyType: 2 as const, targetIdentyCode: shop.quickManager.orgEmployeeNo }
  expect(
    await seller.ask('friends-apply/addFriendsApply', { ...application(seller, buyer), ...suspended }),
  ).toMatchObject({ msg: '对方已停职或注销，暂时无法添加' })
})

test.each(['as customer', 'as friend'])('two who have asked each other agree once: %s', async (asked) => {
  const [tea, shop] = [newOrganisation(), newOrganisation()]
  const [seller, buyer] = [phoneOf(tea.employee), phoneOf(shop.employee)]
  const { targetIdentyType: customerType, targetIdentyCode: customerPersonCode } = buyer.target
  await seller.ask('emp/customer/addCustomerApply', { customerType, customerPersonCode })
  const invitations = async () => (await buyer.ask('emp/service-provider/listApplyServiceProvider', {})).data
  expect(await invitations()).toMatchObject([{ state: 0 }])
  if (asked === 'as customer') {
    const spEmpCode = tea.employee.orgEmployeeNo
    await buyer.ask('emp/service-provider/addServiceProviderApplyByEmp', { spEmpCode })
    const [wish] = (await seller.ask('emp/customer/listApplyCustomer', {})).data
    await seller.ask('emp/customer/agreeCustomerApply', { customerApplyId: wish!.orgCustomerApplyId })
  } else {
    await buyer.ask('friends-apply/addFriendsApply', application(buyer, seller))
    const [apply] = (await seller.ask('friends-apply/queryReceiveApply', { identyType: 2 })).data
    const { friendsApplyId: applyId } = apply!
    await seller.ask('friends-apply/agreeApply', { applyId, groupId: '', noteName: '' })
  }
  expect(await invitations()).toMatchObject([{ state: 1 }])
})

test('a number alone puts nobody into the contacts of an employee, nor a code once they were removed', async () => {
  const tea = newOrganisation()
  const [seller, manager] = [phoneOf(tea.employee), phoneOf(tea.mainManager)]
  const person = phoneOf({ phone: newOrganisation().employee.phone })
  const codeOf = async ({ phone }: typeof tea.employee) =>
    (await phoneOf({ phone }).ask('account/getIdentyQrcodeList', {})).data[1]!.qrcodeJson.split('=')[1]!
  const scanned = await person.ask('qrcode/recieveQrcode', { qrcode: await codeOf(tea.employee) })
  const { orgEmployeeNo: targetEmpCode, qrcode } = Object.fromEntries(
    new URLSearchParams(scanned.data.actionContent.split('?')[1]),
  ) as Record<string, string>
  const others = await codeOf(tea.mainManager)
  const add = async (code?: string) =>
    (await person.ask('friends/addOrgServiceEmpApply', { targetEmpCode: targetEmpCode!, qrcode: code })).data

  expect([await add(), await add(others)]).toEqual([{ added: false }, { added: false }])
  expect(await seller.contact()).toBeUndefined()
  const received = async () => (await seller.ask('friends-apply/queryReceiveApply', { identyType: 2 })).data
  expect(await received()).toMatchObject([{ addServiceProvider: 1, state: 0 }])
  expect(await add(qrcode)).toEqual({ added: true })
  expect(await seller.contact()).toMatchObject({ orgCustomerState: 1 })
  expect(await received()).toMatchObject([{ state: 1 }])

  const book = async () => (await manager.ask('mgr/org/org-customer/listOrgCustomer', {})).data.customerList
  await manager.ask('mgr/org/org-customer/deleteCustomer', (await book())[0]!)
  expect(await add(qrcode)).toEqual({ added: false })
  expect(await book()).toEqual([])
  const [wish] = (await seller.ask('emp/customer/listApplyCustomer', {})).data
  await seller.ask('emp/customer/agreeCustomerApply', { customerApplyId: wish!.orgCustomerApplyId })
  expect(await book()).toHaveLength(1)

  // A person behind both is not served by themselves, and who is suspended cannot be found by the old code.
  const own = phoneOf({ phone: tea.employee.phone })
  const relation = await own.ask('user-info/getIdentyContacts', { myIdentyType: 1, ...seller.target })
  expect(relation.data).toMatchObject({ isSelf: true, showAddServiceProvider: false })
  expect(
    (await own.ask('friends/addOrgServiceEmpApply', { targetEmpCode: targetEmpCode!, qrcode })).code,
  ).toBe(0)
  employees.change(tea.employee.orgEmployeeNo, { state: -2 })
  expect((await person.ask('qrcode/recieveQrcode', { qrcode: qrcode! })).msg).toContain('对方已停职')
})

test('who leaves takes no way with them, and nobody reads what others call them', async () => {
  const tea = newOrganisation()
  const person = findByPhone(newOrganisation().employee.phone)!
  const mine = phoneOf({ phone: person.phone })
  for (const waiter of [tea.employee, tea.quickManager]) serve(asEmployee(waiter), personal(person))
  const contact = async () =>
    (await mine.ask('friends/queryPersonalContacts', {})).data.serviceProviderList[0]!.customerManagerCode
  const reached = [await contact()]
  for (const { orgEmployeeNo } of [tea.employee, tea.quickManager]) {
    mine.heard.length = 0
    await phoneOf(tea.mainManager).ask('mgr/org/org-employee/updateEmployeeState', {
      orgEmployeeNo,
      state: -2,
    })
    expect(mine.heard).toContain('refreshContacts REFRESH_IDENTY_CONTACTS')
    reached.push(await contact())
  }
  expect(reached).toEqual([tea.employee, tea.quickManager, tea.mainManager].map((one) => one.orgEmployeeNo))

  const [service] = services.filter({ customerCode: person.userAccountNo })
  services.change(service!.serviceId, { customerNoteName: '难缠' })
  await phoneOf(tea.mainManager).ask('chat/chat-config/updateNoteName', {
    myIdentyType: 2,
    ...mine.target,
    noteName: '小气',
  })
  const asked = { myImUserId: person.imUserId, targetImUserIds: [tea.mainManager.imUserId] }
  const relation = JSON.stringify((await mine.ask('relation/getUserBizRelation', asked)).data)
  expect(relation).toContain(person.nickName)
  expect(relation).not.toMatch(/难缠|小气/)
})

test('people outside read no name but the one that is meant for them', async () => {
  const { orgCode, orgName, mainManager } = newOrganisation()
  const { orgEmployeeNo, imUserId } = mainManager
  const bizTypes = [frontDesk]
  employees.change(orgEmployeeNo, {
    outsideState: 1,
    outsideEmployeeName: '小梁',
    outsideJobName: '',
    bizTypes,
  })
  const manager = phoneOf(mainManager)
  const { ask, target, myIdentyType } = phoneOf({ phone: newOrganisation().employee.phone })
  const person = identityOf(target.targetIdentyType, target.targetIdentyCode)
  const { serviceId: orgServiceId } = serve(identityOf(2, orgEmployeeNo), person)
  await ask('friends-apply/addFriendsApply', application(phoneOf({ phone: mainManager.phone }), manager))
  await manager.ask('friends-apply/addFriendsApply', { ...application(manager, manager), ...target })

  await manager.ask('employee-apply/inviteNewEmployee', { userAccountNo: target.targetIdentyCode })
  const banker = phoneOf({ phone: samplePhones.banker, orgCode: '330100100003' })
  const account = { applyName: '青山', mobilePhone: '13800000000', address: '', accountType: 2, source: 2 }
  await manager.ask('bank/open-account-apply/addOpenAccountApply', { ...account, applyType: 2 })

  const search = { keyword: orgName, professionId: '', areaIds: [], marketIds: [], pageNo: 1, pageSize: 10 }
  const { targetIdentyCode: userIdentyCode } = manager.target
  const answers = {
    card: await ask('user-info/getUserInfo', { userIdentyType: 2, userIdentyCode }),
    code: await ask('org-employee/getOutsideEmployeeInfo', { orgEmployeeNo }),
    chat: await ask('chat/im/getUserProfile', { imUserIds: [imUserId] }),
    relation: await ask('user-info/getIdentyContacts', { myIdentyType, ...manager.target }),
    sent: await ask('friends-apply/querySendApply', { identyType: 1 }),
    received: await ask('friends-apply/queryReceiveApply', { identyType: 1 }),
    provider: await ask('serviceProvider/personalServiceProvider/getOrgServiceDetail', { orgServiceId }),
    search: await ask('serviceProvider/personalServiceProviderSort/searchServiceProvider', search),
    organisation: await ask('org/getOrgInfo', { orgCode, myIdentyType }),
    invitation: await ask('message/getMyMessagePage', {}),
    bank: await banker.ask('mgr/org/open-account-apply/queryApplyList', { state: 0 }),
    reception: await ask('org/getOrgReception', { orgCode, myIdentyType }),
  }
  for (const [name, reply] of Object.entries(answers)) {
    expect(JSON.stringify(reply), name).toContain('小梁')
    expect(JSON.stringify(reply), name).not.toContain('梁宏')
  }
})
