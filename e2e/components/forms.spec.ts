import type { Ask, Path } from '@contract/index'
import { withQuery } from '@rules/addresses'
import { aid, call, expect, newPhone, openPage, press, signIn, test } from '../harness'

/** The form of a record on one phone, and how another one reads and changes the record: its name, and its phone number. */
interface Form {
  url: string
  /** The form opens by a tap on this. */
  entry?: string
  label: string
  button: string
  read: () => Promise<(string | undefined)[]>
  change: (name: string, mobilePhone: string) => Promise<unknown>
}

const place = { areaId: '330106008', address: '龙井路1号' }
const logo = { logoType: 'normal' as const, logoPath: '' }
const folder = '/pages/mgr/org/org-structure/employee-manage'

test('forms keep what another phone changes meanwhile, and tell where both have changed the same', async ({
  page,
  top,
}) => {
  const { orgCode, mainManager, employee } = await aid(page, 'newOrganisation')
  const { orgEmployeeNo } = employee
  const ask = <P extends Path>(path: P, asked: Ask<P>, of = orgCode) =>
    call(page, mainManager.phone, path, asked, of)
  const address = { ...place, mobilePhone: '13800000000' }
  await ask('mgr/org/address/org-address/addOrgAddress', { ...address, linkerName: '许静' })
  await ask('receiver-address/saveReceiverAddress', { ...address, truename: '许静' }, '')
  const seeMember = () => ask('emp/info/getBaseOrgEmployee', { orgEmployeeNo })
  const ofOrg = async () => (await ask('mgr/org/address/org-address/getOrgAddressList', {}))[0]!
  const own = async () => (await ask('receiver-address/listReceiverAddress', {}, ''))[0]!

  const forms: Form[] = [
    {
      url: withQuery(`${folder}/employee-info-detail`, { orgCode, orgEmployeeNo }),
      label: '员工姓名',
      button: '保存',
      read: async () => [(await seeMember()).employeeName, (await seeMember()).mobilePhone],
      async change(employeeName, mobilePhone) {
        const { seen: _, ...member } = await seeMember()
        const form = { ...member, ...logo, employeeName, mobilePhone }
        return ask('mgr/org/org-employee/updateEmployeeInfo', form)
      },
    },
    {
      url: withQuery('/pages/mgr/org/emp/emp-archive/emp-archive', { orgCode }),
      label: '姓名',
      button: '保存',
      async read() {
        const archive = await ask('emp/info/getMyArchive', {})
        return [archive.employeeName, archive.mobilePhone]
      },
      change: (employeeName, mobilePhone) =>
        ask('emp/info/updateMyEmpInfo', { ...logo, employeeName, mobilePhone, email: '' }),
    },
    {
      url: withQuery('/pages/mgr/org/address/org-address/org-address-list', { orgCode }),
      entry: '编辑',
      label: '联系人',
      button: '保存并提交',
      read: async () => [(await ofOrg()).linkerName, (await ofOrg()).mobilePhone],
      async change(linkerName, mobilePhone) {
        const { orgAddressId } = await ofOrg()
        const form = { ...place, orgAddressId, linkerName, mobilePhone }
        return ask('mgr/org/address/org-address/updateOrgAddress', form)
      },
    },
    {
      url: '/pages/mgr/personal/setting/address-manage/address-list',
      entry: '编辑',
      label: '收货人',
      button: '保存并提交',
      read: async () => [(await own()).truename, (await own()).mobilePhone],
      async change(truename, mobilePhone) {
        const { receiverAddressId } = await own()
        const form = { ...place, receiverAddressId, truename, mobilePhone }
        return ask('receiver-address/updateReceiverAddress', form, '')
      },
    },
  ]

  await signIn(page, mainManager.phone)
  for (const { url, entry, label, button, read, change } of forms) {
    const field = top.getByLabel(label, { exact: true })
    const type = async (name: string) => {
      await openPage(page, url)
      if (entry) await top.getByRole('button', { name: entry }).tap()
      await expect(field).not.toHaveValue('')
      await field.fill(name)
    }
    const save = () => top.getByRole('button', { name: button }).tap()

    await type('林岚')
    const [before = ''] = await read()
    await change(before, '13911112222')
    await save()
    await expect.poll(read, url).toEqual(['林岚', '13911112222'])

    await type('周舟')
    await change('吴桐', '13911112222')
    await save()
    await expect(page.getByText('已被改为“吴桐”')).toBeVisible()
    expect(await read(), url).toEqual(['吴桐', '13911112222'])
    await save()
    await expect.poll(read, url).toEqual(['周舟', '13911112222'])
  }
})

test('an address that another phone has deleted says so, in its form as well as in a link to it', async ({
  page,
  top,
}) => {
  const { mainManager } = await aid(page, 'newOrganisation')
  const ask = <P extends Path>(path: P, asked: Ask<P>) => call(page, mainManager.phone, path, asked)
  await ask('receiver-address/saveReceiverAddress', {
    ...place,
    mobilePhone: '13800000000',
    truename: '许静',
  })
  const { receiverAddressId } = (await ask('receiver-address/listReceiverAddress', {}))[0]!
  await signIn(page, mainManager.phone)
  const url = withQuery('/pages/mgr/personal/setting/address-manage/address-update', { receiverAddressId })
  await openPage(page, url)
  await top.getByLabel('收货人', { exact: true }).fill('林岚')
  await ask('receiver-address/deleteReceiverAddress', { receiverAddressId })
  await expect(top.getByText('该收货地址已被删除')).toBeVisible()
  await page.reload()
  await expect(top.getByText('该收货地址已被删除')).toBeVisible()
})

test('a dialog follows the name or price that it changes, and tells of another one typed meanwhile', async ({
  page,
  top,
}) => {
  const { orgCode, mainManager, employee } = await aid(page, 'newOrganisation')
  const buyer = newPhone()
  await aid(page, 'signIn', { phone: buyer })
  await aid(page, 'changeAccount', { phone: buyer, nickName: '苏禾' })
  await aid(page, 'serve', { orgEmployeeNo: employee.orgEmployeeNo, phone: buyer })
  const goods: [string, string, string, number, number, number][] = [
    ['西施壶', '茶壶', 'goods-15', 460, 460, 9],
  ]
  const { skuCodes } = await aid(page, 'sell', { orgCode, goods })
  const { shopOrderCode } = await aid(page, 'order', {
    phone: buyer,
    skuCode: skuCodes[0]!,
    num: 1,
    reached: 0,
  })
  const ask = <P extends Path>(path: P, asked: Ask<P>, of = orgCode) =>
    call(page, mainManager.phone, path, asked, of)
  await ask('mgr/org/org-position/addOrgPosition', { positionName: '11' })
  await ask('mgr/org/org-team/addOrgTeam', { teamName: '11' })
  await ask('mgr/shop/shopGoodsSort/addGoodsSort', { sortName: '11', level: 1, pid: -1 })

  const button = (name: string | RegExp) => top.getByRole('button', { name })
  const position = async () => (await ask('mgr/org/org-employee/getOrgStructure', {})).orgPosList[0]!
  const team = async () => (await ask('mgr/org/org-team/getOrgTeams', {}))[0]!
  const sort = async () => (await ask('mgr/shop/shopGoodsSort/listShopGoodsSort', { level: 1, pid: -1 }))[0]!
  const customers = { groupId: null, customerType: null, keywords: '' }
  const customer = async () => (await ask('mgr/org/org-customer/queryOrgCustomer', customers))[0]!
  const line = async () =>
    (await ask('mgr/shop/shop-order/getShopOrder', { shopOrderCode })).shopOrderGoodsList[0]!

  /** Where the dialog opens, by a tap there or by a finger that rests on a row and a tap in its menu. */
  const dialogs: [
    url: string,
    entry: string,
    read: () => Promise<unknown>,
    change: (text: string) => Promise<unknown>,
  ][] = [
    [
      '/pages/mgr/org/org-structure/org-structure',
      '重命名',
      async () => (await position()).positionName,
      async (posName) =>
        ask('mgr/org/org-position/updateOrgPosName', { orgPosId: (await position()).orgPositionId, posName }),
    ],
    [
      '/pages/mgr/org/org-structure/org-team/org-team',
      '部门重命名',
      async () => (await team()).teamName,
      async (teamName) =>
        ask('mgr/org/org-team/editTeamName', { orgTeamId: (await team()).orgTeamId, teamName }),
    ],
    [
      '/pages/mgr/shop/shop-manage/shop-sort/shop-sort-one',
      '编辑',
      async () => (await sort()).goodsSortName,
      async (sortName) =>
        ask('mgr/shop/shopGoodsSort/updateGoodsSortName', {
          goodsSortId: (await sort()).shopGoodsSortId,
          sortName,
        }),
    ],
    [
      '/pages/mgr/org/customer-manage/customer-list/customer-list',
      '客户备注',
      async () => (await customer()).customerNoteName,
      async (noteName) =>
        ask('mgr/org/org-customer/setCustomerNoteName', {
          orgCustomerId: (await customer()).orgCustomerId,
          noteName,
        }),
    ],
    [
      withQuery('/pages/mgr/shop/order/shop-order-detail', { shopOrderCode }),
      '修改价格',
      async () => String((await line()).sellPrice),
      async (sellPrice) =>
        ask('mgr/shop/shop-order/updateShopOrderGoodsPrice', {
          shopOrderCode,
          goodsSkuCode: (await line()).goodsSkuCode,
          sellPrice,
        }),
    ],
    [
      '/pages/mgr/personal/person-info/person-info',
      '昵称',
      async () => (await ask('account/getAccountBase', {}, '')).nickName,
      (nickName) => ask('account/updateNickName', { nickName }, ''),
    ],
  ]

  await signIn(page, mainManager.phone)
  for (const [url, entry, read, change] of dialogs) {
    await change('11')
    await openPage(page, withQuery(url, { orgCode }))
    const opener = top.getByRole('button', { name: entry }).or(top.getByRole('menuitem', { name: entry }))
    await expect(
      button(/(^| )11/)
        .or(opener)
        .first(),
    ).toBeVisible()
    if (!(await opener.count())) await press(page, button(/(^| )11/))
    await opener.tap()
    const field = top.getByRole('dialog').getByRole('textbox')
    await expect(field).toHaveValue('11')
    await change('12')
    await expect(field, url).toHaveValue('12')
    await field.fill('13')
    await change('14')
    await expect(top.getByText('14').first()).toBeAttached()
    const confirm = top.getByRole('dialog').getByRole('button').last()
    await confirm.tap()
    await expect(page.getByText('已被改为“14”'), url).toBeVisible()
    expect(await read()).toBe('14')
    await confirm.tap()
    await expect.poll(read, url).toBe('13')
  }
})
