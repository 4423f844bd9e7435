import type { Page } from '@playwright/test'
import { aid, expect, newPhone, press, test, topScreen } from '../harness'

const tap = (page: Page, name: string) => topScreen(page).getByRole('button', { name }).tap()
const type = (page: Page, text: string) => topScreen(page).getByRole('dialog').getByRole('textbox').fill(text)
/** A person in the list of contacts, below a letter. */
const listed = (page: Page, letter: string, name: string) =>
  topScreen(page).getByRole('region', { name: letter, exact: true }).getByRole('button', { name })

/** Chooses something to do with a person in the list. */
async function choose(page: Page, [letter, name]: [string, string], action: string) {
  await press(page, listed(page, letter, name))
  await topScreen(page).getByRole('menuitem', { name: action }).tap()
}

async function openContacts(page: Page) {
  await topScreen(page).getByRole('navigation').getByText('联系人', { exact: true }).tap()
  await expect(topScreen(page).getByRole('button', { name: '新的联系人' })).toBeVisible()
}

for (const as of ['person', 'employee'] as const)
  test(`two become friends on two phones, name, group and block each other, and part again, one as ${as}`, async ({
    page,
    openPhone,
  }) => {
    test.slow()
    const org = as === 'employee' ? await aid(page, 'newOrganisation', {}) : undefined
    const phones = [org?.employee.phone ?? newPhone(), newPhone()] as const
    const [ann, bob] = [await openPhone(phones[0]), await openPhone(phones[1])]
    await aid(page, 'changeAccount', { phone: phones[0], nickName: '安然' })
    await aid(page, 'changeAccount', { phone: phones[1], nickName: '白露' })
    await openContacts(bob)

    // Ann finds Bob by his number, and applies.
    await tap(ann, '更多功能')
    await topScreen(ann).getByRole('menuitem', { name: '添加朋友' }).tap()
    await topScreen(ann).getByRole('textbox').fill(phones[1])
    await topScreen(ann).getByRole('textbox').press('Enter')
    await tap(ann, '白露')
    if (org) {
      await topScreen(ann).getByRole('radio', { name: org.orgName }).tap()
      await tap(ann, '下一步')
    }
    await tap(ann, '添加联系人')
    const note = topScreen(ann).getByPlaceholder('填写申请备注')
    await expect(note).toHaveValue(org ? `我是${org.orgName}的叶青` : '我是安然')
    await note.fill('茶会上见过')
    if (org) await topScreen(ann).getByRole('checkbox', { name: '添加对方为客户' }).tap()
    await tap(ann, '发送添加申请')
    await expect(ann.getByText('发送请求成功')).toBeVisible()
    await ann.goto('/')
    if (org) {
      await tap(ann, '切换身份')
      await tap(ann, org.orgShortName)
    }
    await openContacts(ann)

    // Bob has been told, and accepts.
    await expect(topScreen(bob).getByRole('button', { name: '新的联系人' })).toContainText('1')
    await tap(bob, '新的联系人')
    await expect(topScreen(bob).getByText('茶会上见过')).toBeVisible()
    await expect(topScreen(bob).getByText('对方同时将您添加为[客户]')).toHaveCount(org ? 1 : 0)
    await tap(bob, '同意')
    await tap(bob, '设置备注名')
    await type(bob, '小安')
    await tap(bob, '确 定')
    await tap(bob, '选择分组')
    await tap(bob, '添加分组')
    await type(bob, '茶友')
    await tap(bob, '确认添加')
    await topScreen(bob).getByRole('radio', { name: '茶友' }).tap()
    await tap(bob, '保存')
    await tap(bob, '完成添加')
    await expect(topScreen(bob).getByText('已通过')).toBeVisible()
    await bob.goBack()
    await expect(topScreen(bob).getByRole('button', { name: '新的联系人' })).not.toContainText('1')

    // Each stands in the other's list, which nobody has opened anew.
    await expect(listed(bob, 'X', '小安')).toBeVisible()
    await expect(listed(ann, 'B', '白露')).toBeVisible()
    await expect(listed(ann, 'B', '白露').getByText('客户')).toHaveCount(org ? 1 : 0)

    await choose(ann, ['B', '白露'], '设置备注')
    await type(ann, '老白')
    await tap(ann, '确 定')
    await expect(listed(ann, 'L', '老白')).toBeVisible()

    await choose(bob, ['X', '小安'], '设置分组')
    await expect(topScreen(bob).getByRole('radio', { name: '茶友' })).toBeChecked()
    await topScreen(bob).getByRole('radio', { name: '私人' }).tap()
    await tap(bob, '保存')
    await choose(bob, ['X', '小安'], '设置分组')
    await expect(topScreen(bob).getByRole('radio', { name: '私人' })).toBeChecked()
    await bob.goBack()

    // Whom Bob blocks cannot write to him until he lets them.
    await listed(ann, 'L', '老白').tap()
    await tap(ann, '发消息')
    const say = async (text: string) => {
      await topScreen(ann).getByPlaceholder('说点什么').fill(text)
      await topScreen(ann).getByRole('button', { name: '发送', exact: true }).tap()
    }
    const failed = topScreen(ann).getByRole('button', { name: '重新发送' })
    await listed(bob, 'X', '小安').tap()
    await topScreen(bob).getByRole('button', { name: '设置', exact: true }).tap()
    const blocked = topScreen(bob).getByRole('switch')
    const turn = async (checked: boolean) => {
      await blocked.tap()
      await expect(blocked).toBeChecked({ checked })
      // It turns at once, and the server agrees later.
      await expect(blocked).not.toHaveClass(/loading/)
    }
    await turn(true)
    await say('在吗')
    await expect(failed).toBeVisible()
    await turn(false)
    await failed.tap()
    await expect(failed).toBeHidden()

    await tap(bob, '删除联系人')
    await tap(bob, '确认删除')
    await expect(topScreen(bob).getByRole('button', { name: '删除联系人' })).toBeHidden()
    for (const phone of [ann, bob]) {
      await phone.goBack()
      await phone.goBack()
    }
    await expect(topScreen(bob).getByText('还没有联系人')).toBeVisible()
    await expect(listed(ann, 'L', '老白')).toBeHidden()
    // Colleagues need not be added.
    await expect(listed(ann, 'F', '方圆(同事)')).toHaveCount(org ? 1 : 0)
    if (!org) return
    await choose(ann, ['X', '许静(同事)'], '设置备注')
    await type(ann, '静姐')
    await tap(ann, '确 定')
    await expect(listed(ann, 'J', '静姐(同事)')).toBeVisible()
  })
