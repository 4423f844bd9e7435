import type { ContactFriend, IdentityContacts } from '@contract/contacts'
import type { Locator } from '@playwright/test'
import { aid, expect, newPhone, signIn, test, topScreen } from '../harness'

const letters = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ', 'Z1']

/** Somebody with 3000 friends, evenly below all letters. */
const crowd: IdentityContacts = {
  ...{ identyType: 1, identyCode: '1', orgCode: '', groupList: [], applyList: [], applyUnreadNum: 0 },
  ...{ serviceProviderList: [], serviceProviderTips: 0, orgServiceUseSortList: [] },
  letterGroupFriendsList: letters.map((letter) => ({
    letter,
    list: Array.from({ length: 112 }, (_, index): ContactFriend => ({
      ...{ friendsId: `${letter}${index}`, myIdentyType: 1, targetIdentyType: 1, targetIdentyCode: '2' },
      ...{ targetImUserId: 'im2', showName: `${letter}-${index}`, noteName: '', targetLogo: '' },
      ...{ targetOrgName: '', teamState: 0 },
    })),
  })),
}

test('of 3000 contacts only those near the window are drawn, and a letter leads straight to its people', async ({
  page,
  top,
}) => {
  await page.route('**/getAllIdentyContacts', (route) =>
    route.fulfill({ json: { code: 1, msg: '', data: [crowd] } }),
  )
  await signIn(page)
  await page.goto('/')
  await top.getByRole('button', { name: '联系人' }).tap()
  await expect(top.getByText('A-0', { exact: true })).toBeInViewport()

  const rows = top.locator('.letter-list .person-row')
  for (const [letter, name] of [
    ['Q', 'Q-0'],
    ['#', 'Z1-0'],
    ['B', 'B-0'],
  ] as const) {
    await top.getByRole('button', { name: letter, exact: true }).tap()
    await expect(top.getByText(name, { exact: true })).toBeInViewport()
    expect(await rows.count()).toBeLessThan(40)
  }
})

for (const acting of ['a person', 'an employee'])
  test(`two people become friends on two phones, rename, block and part again; one acts as ${acting}`, async ({
    page: bob,
    openPhone,
  }) => {
    test.setTimeout(180_000)
    const { employee, orgShortName, orgName } = await aid(bob, 'newOrganisation', {})
    const phone = newPhone()
    await signIn(bob, phone)
    await aid(bob, 'changeAccount', { phone, nickName: '白露' })
    await bob.goto('/')
    const ann = await openPhone(employee.phone)
    const [annTop, bobTop] = [topScreen(ann), topScreen(bob)]
    const tap = (top: Locator, name: string) => top.getByRole('button', { name }).tap()
    const below = (top: Locator, letter: string) => top.getByRole('region', { name: letter, exact: true })

    if (acting === 'an employee') {
      await tap(annTop, '切换身份')
      await tap(annTop, orgShortName)
    }
    await tap(annTop, '更多功能')
    await annTop.getByText('添加朋友').tap()
    await annTop.getByPlaceholder('搜索Vemo号/手机号').fill(phone)
    await annTop.getByPlaceholder('搜索Vemo号/手机号').press('Enter')
    await tap(annTop, '白露')
    await annTop.getByRole('radio', { name: acting === 'a person' ? '私人' : orgName }).tap()
    await tap(annTop, '下一步')
    await tap(annTop, '添加联系人')
    await expect(annTop.getByPlaceholder('填写申请备注')).toHaveValue(/叶青$/)
    await tap(annTop, '发送添加申请')
    await expect(ann.getByText('发送请求成功')).toBeVisible()
    // The last Back but one empties the search.
    for (let steps = 0; steps < 4; steps++) {
      await ann.goBack()
      await ann.waitForTimeout(500)
    }
    await tap(annTop, '联系人')
    await expect(annTop.getByText('还没有联系人')).toBeVisible()

    await tap(bobTop, '联系人')
    await tap(bobTop, '新的联系人 1')
    await tap(bobTop, '同意')
    await tap(bobTop, '选择分组')
    await tap(bobTop, '添加分组')
    await bobTop.getByPlaceholder('请输入分组名称').fill('茶友')
    await tap(bobTop, '确认添加')
    await bobTop.getByRole('radio', { name: '茶友' }).tap()
    await tap(bobTop, '保存')
    await tap(bobTop, '完成添加')
    await expect(bobTop.getByText('已通过')).toBeVisible()
    await bob.goBack()
    await expect(below(bobTop, 'Y')).toContainText('叶青')
    await expect(below(annTop, 'B')).toContainText('白露')

    // A resting finger opens the menu.
    await below(bobTop, 'Y').getByRole('button').dispatchEvent('pointerdown', { isPrimary: true })
    await bobTop.getByRole('menuitem', { name: '设置备注' }).click()
    await bobTop.getByPlaceholder('请输入备注名').fill('小叶')
    await tap(bobTop, '确 定')
    await expect(below(bobTop, 'X')).toContainText('小叶')

    await tap(below(bobTop, 'X'), '小叶')
    await bobTop.getByRole('button', { name: '设置', exact: true }).tap()
    const blocked = bobTop.getByRole('switch')
    for (const state of ['true', 'false']) {
      await blocked.tap()
      await expect(blocked).not.toHaveClass(/loading/)
      await expect(blocked).toHaveAttribute('aria-checked', state)
    }
    await tap(bobTop, '删除联系人')
    await tap(bobTop, '确认删除')
    await expect(annTop.getByText('还没有联系人')).toBeVisible()
    await bob.goBack()
    await bob.goBack()
    await expect(bobTop.getByText('还没有联系人')).toBeVisible()
  })
