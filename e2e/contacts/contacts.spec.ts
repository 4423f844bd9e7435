import type { ContactFriend, IdentityContacts } from '@contract/contacts'
import { expect, samplePhones, signIn, test } from '../harness'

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

test('contacts that did not come can be asked for again', async ({ page, top }) => {
  await page.route('**/getAllIdentyContacts', (route) => route.abort(), { times: 1 })
  await signIn(page, samplePhones.person)
  await page.goto('/')
  await top.getByRole('button', { name: '联系人' }).tap()
  await top.getByRole('button', { name: '重试' }).tap()
  await expect(top.getByText('何佳怡')).toBeVisible()
})
