import { aid, expect, fingers, newPhone, openPage, signIn, test } from '../harness'

test('what is typed is completed, found, kept for the next time and looked for among shops as well', async ({
  page,
  top,
}) => {
  await signIn(page, newPhone())
  const { orgCode, orgShortName } = await aid(page, 'newOrganisation')
  const names = [`${orgShortName}云雾茶`, `${orgShortName}*(春)[茶]`]
  const goods = names.map((name, place) => [name, '绿茶', 'goods-01', 90 - place, 90, 5] as const)
  await aid(page, 'sell', { orgCode, goods: goods.map((one) => [...one]) })
  const button = (name: string | RegExp) => top.getByRole('button', { name, exact: true })

  await openPage(page, '/pages/open/search/search-select')
  await expect(top.getByText('暂无历史搜索')).toBeVisible()
  const box = top.getByRole('textbox')
  await expect(box).toBeFocused()
  await box.fill(`${orgShortName}*(`)
  await expect(top.locator('mark')).toHaveText([`${orgShortName}*(`])
  await box.fill(orgShortName)
  await button(names[0]!).tap()
  await expect(top.getByRole('article')).toHaveCount(1)

  await button(names[0]!).first().tap()
  await box.fill('')
  await expect(button(names[0]!.slice(0, 9))).toBeVisible()
  await box.fill(orgShortName)
  await button(`查找更多关于"${orgShortName}"的商品`).tap()
  const rows = top.getByRole('article')
  await expect(rows).toHaveCount(2)
  await button('价格').tap()
  await expect(rows.first()).toContainText('89')
  await button('价格').tap()
  await expect(rows.first()).toContainText('90')

  await button('商品').tap()
  await top.getByRole('dialog').getByText('企业').tap()
  await expect(button(`${orgShortName}有限公司`)).toBeVisible()
  await button('企业').tap()
  await top.getByRole('dialog').getByText('店铺').tap()
  await rows.getByRole('button', { name: names[1] }).tap()
  await expect(top.getByRole('heading', { name: names[1] })).toBeVisible()
})

test('a list that is pulled down says whether it was read anew, and keeps its rows', async ({
  page,
  top,
}) => {
  await signIn(page, newPhone())
  await openPage(page, '/pages/open/shop/search/search_shop')
  const rows = top.getByRole('article')
  await expect(rows.first()).toBeVisible()
  const touch = await fingers(page)
  /** Half a second is too short for `expect`, which looks now and then. */
  async function pullAndRead(text: string) {
    const said = page.waitForFunction(
      (text) => document.querySelector('.page.top .van-pull-refresh__head')?.textContent?.trim() === text,
      text,
    )
    await touch('touchStart', [{ x: 100, y: 300 }])
    for (let y = 320; y <= 600; y += 20) await touch('touchMove', [{ x: 100, y }])
    await touch('touchEnd')
    await said
  }
  await pullAndRead('加载成功')
  await expect(top.getByText('加载成功')).toBeHidden()
  await page.route('**/searchShopList', (route) => route.abort())
  await pullAndRead('加载失败')
  await expect(rows.first()).toBeVisible()
})
