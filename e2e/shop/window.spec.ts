import { readFileSync } from 'node:fs'
import { aid, call, expect, holdBack, openPage, pick, press, signIn, test, topScreen } from '../harness'
import { seller } from './wizard'

/** As many pictures from the web are. */
const misnamed = {
  name: 'tea.jpg',
  mimeType: 'image/jpeg',
  buffer: readFileSync('server/seed/pictures/goods-01.webp'),
}

test('a shop sorts its goods, arranges its first page, tells who it is and names who answers buyers', async ({
  page,
  openPhone,
}) => {
  const { mainManager, shopManager, orgCode, shopCode, orgShortName } = await aid(page, 'newOrganisation')
  await aid(page, 'sell', {
    orgCode,
    goods: [
      ['明前龙井', '绿茶', 'goods-01', 128, 168, 20],
      ['正山小种', '红茶', 'goods-13', 88, 88, 5],
      ['桂花乌龙', '乌龙茶', 'goods-01', 45.9, 45.9, 50],
    ],
  })
  await signIn(page, mainManager.phone)
  const { top, button, tap, fill, back, takePhoto } = seller(page)
  const seen = <P extends 'shop/getShopInfo' | 'shop/getShopSort'>(path: P) =>
    call(page, mainManager.phone, path, { shopCode } as never)
  await page.goto('/')
  await tap('切换身份')
  await tap(new RegExp(orgShortName))
  await tap('展开菜单')
  await tap('店铺')

  // A category of each level, and goods in the second.
  await tap('店铺分类')
  await tap('添加分类')
  await tap('确认添加')
  await expect(top.getByText('还没有添加任何的分类')).toBeVisible()
  for (const [name, within] of [
    ['茶叶', '店铺二级分类'],
    ['绿茶', '茶叶 > 绿茶'],
  ] as const) {
    await tap('添加分类')
    await top.getByRole('dialog').getByRole('textbox').fill(name)
    await tap('确认添加')
    await tap(new RegExp(`^${name}`))
    await expect(top.getByText(within)).toBeVisible()
  }
  await expect(top.getByText('该分类还没有发布商品')).toBeVisible()
  for (let pages = 0; pages < 3; pages++) await back()
  await tap('商品管理')
  await tap(/明前龙井/)
  await tap(/^商品基本信息/)
  // Who closes the sheet before its categories have come can go on at once.
  const { letGo } = await holdBack(page, 'getShopGoodsSortNode')
  await tap(/^店铺分类/)
  await expect(top.getByText('加载中...')).toBeVisible()
  await page.goBack()
  await expect(top.getByText('加载中...')).toBeHidden({ timeout: 3000 })
  letGo()
  await tap(/^店铺分类/)
  await top.getByRole('menuitemradio', { name: '茶叶' }).tap()
  await top.getByRole('menuitemradio', { name: '绿茶' }).tap()
  await takePhoto()
  await pick(page, button('添加图片').last(), misnamed)
  await tap('确认保存')
  await expect(page.getByText('修改成功')).toBeVisible()
  for (let pages = 0; pages < 3; pages++) await back()
  expect(await seen('shop/getShopSort')).toMatchObject([
    { goodsSortName: '茶叶', children: [{ goodsSortName: '绿茶', goodsCnt: 1 }] },
  ])

  // A colleague has the list open to which goods are added.
  const theirs = await openPhone(shopManager.phone)
  const list = '/pages/mgr/shop/shop-manage/shop-navi/show-goods'
  await openPage(theirs, `${list}?orgCode=${orgCode}&naviType=1&naviName=%E6%8E%A8%E8%8D%90`)
  const names = topScreen(theirs).locator('.goods-name')
  await expect(topScreen(theirs).getByText('还没有关联任何商品')).toBeVisible()
  await tap('店铺推荐')
  await tap('添加商品')
  for (const name of ['桂花乌龙', '明前龙井', '正山小种'])
    await top.getByRole('checkbox', { name: new RegExp(name) }).tap()
  await top.getByRole('searchbox').or(top.getByPlaceholder('搜索商品')).fill('龙井')
  await expect(top.getByRole('checkbox')).toHaveCount(1)
  await expect(top.getByText('已选择：3')).toBeVisible()
  await tap('提交')
  await expect(names).toHaveText(['桂花乌龙', '明前龙井', '正山小种'])
  await press(page, top.getByText('正山小种'))
  await expect(button('下移一位')).toHaveCount(0)
  await tap('上移一位')
  await expect(names).toHaveText(['桂花乌龙', '正山小种', '明前龙井'])
  await top.getByRole('button', { name: '操作' }).last().tap()
  await tap('置顶')
  await expect(names).toHaveText(['明前龙井', '桂花乌龙', '正山小种'])
  await top.getByRole('button', { name: '操作' }).last().tap()
  await tap('移除')
  await tap('确定删除')
  await expect(names).toHaveText(['明前龙井', '桂花乌龙'])
  await expect(top.getByText('商品 2')).toBeVisible()
  await back()

  // Then the colleague looks at the shop as buyers do.
  await openPage(theirs, `/pages/open/shop/shop-index?shopCode=${shopCode}`)
  const publicShop = topScreen(theirs)
  await expect(publicShop.getByText('明前龙井')).toBeVisible()
  await expect(publicShop.getByLabel('广告')).toHaveCount(0)

  await tap('店铺精选')
  await tap(/^图片展示区/)
  await tap('添加广告')
  await tap('提 交')
  await expect(page.getByText('未上传广告图')).toBeVisible()
  await takePhoto(button('上传广告图片'))
  await tap('添加')
  await top.getByRole('radio', { name: /正山小种/ }).tap()
  await tap('提交')
  await expect(top.getByText('正山小种')).toBeVisible()
  await tap('提 交')
  await tap(/正山小种/)
  await tap('换一个')
  await top.getByRole('radio', { name: /桂花乌龙/ }).tap()
  await tap('提交')
  await tap('提 交')
  await expect(page.getByText('修改成功')).toBeVisible()
  await back()
  await expect(button(/桂花乌龙/)).toBeVisible()
  await expect(publicShop.getByLabel('广告')).toHaveCount(1)
  await back()
  await back()

  await tap('店铺设置')
  await takePhoto(button(/店铺logo/))
  await fill('店铺名称', ' ')
  await tap('提交')
  await expect(top.getByText('提示：请填写店铺名称')).toBeVisible()
  await fill('店铺名称', '青山茶铺')
  await fill('店铺简介', '自家茶园，清明前头采。')
  await fill('店铺地址', '龙井路88号')
  await tap(/所在地区/)
  await expect(top.getByRole('menuitemradio', { name: '浙江省' })).toBeVisible()
  // Back leaves neither the choice nor the page.
  await page.goBack()
  for (const name of ['浙江省', '杭州市', '西湖区']) await top.getByRole('menuitemradio', { name }).tap()
  const before = await seen('shop/getShopInfo')
  await tap('提交')
  // What the notice says may still be about the change before.
  await expect
    .poll(() => seen('shop/getShopInfo'))
    .toMatchObject({
      shopName: '青山茶铺',
      shopIntro: '自家茶园，清明前头采。',
      mergerName: '浙江省,杭州市,西湖区',
    })
  expect((await seen('shop/getShopInfo')).shopLogo).not.toBe(before.shopLogo)
  await expect(publicShop.getByRole('button', { name: /青山茶铺/ })).toBeVisible()
  await publicShop.getByRole('button', { name: '分类', exact: true }).tap()
  await expect(publicShop.getByText('绿茶')).toBeVisible()
  await publicShop.getByRole('button', { name: '联系客服' }).tap()
  await back()

  await tap('店铺客服')
  await expect(top.getByText('客服人员(1)')).toBeVisible()
  await tap('添加客服')
  await expect(top.getByRole('checkbox', { name: '方圆' })).toBeDisabled()
  await top.getByRole('checkbox', { name: '许静' }).tap()
  await tap('提交')
  await expect(top.getByText('客服人员(2)')).toBeVisible()
  await expect(publicShop.getByRole('button', { name: '许静' })).toBeVisible()
  await top.getByRole('button', { name: '设置' }).last().tap()
  await tap('删除')
  await expect(top.getByText('客服人员(1)')).toBeVisible()
  await expect(publicShop.getByRole('button', { name: '许静' })).toHaveCount(0)
})

test('a clerk who gets one right in the shop sees just that', async ({ page, openPhone }) => {
  const { shopManager, employee, orgCode, orgShortName } = await aid(page, 'newOrganisation')
  const theirs = await openPhone(employee.phone)
  const clerk = seller(theirs)
  await clerk.tap('切换身份')
  await clerk.tap(new RegExp(orgShortName))

  await signIn(page, shopManager.phone)
  const { top, tap } = seller(page)
  await openPage(page, `/pages/mgr/shop/shop-employee/shop-employee-list?orgCode=${orgCode}`)
  await tap('设置')
  await expect(top.getByRole('button', { name: '取消店铺管理员' })).toHaveCount(0)
  await tap('移除员工')
  await expect(page.getByText('组织管理员才能移除店铺管理员!')).toBeVisible()
  await tap('关闭')
  await tap('添加员工')
  await top.getByRole('checkbox', { name: '叶青' }).tap()
  await tap('提交')
  await top.getByRole('button', { name: '设置' }).last().tap()
  await tap('设置店铺权限')
  await top.getByRole('checkbox', { name: '店铺分类' }).tap()
  await tap('保存')
  await expect(page.getByText('保存成功')).toBeVisible()

  await clerk.tap('展开菜单')
  await clerk.tap('店铺')
  const entries = clerk.top.locator('.menu-panel button')
  await expect(entries).toHaveText(['店铺分类'])
  await clerk.tap('店铺分类')
  await clerk.tap('添加分类')
  await clerk.top.getByRole('dialog').getByRole('textbox').fill('茶叶')
  await clerk.tap('确认添加')
  await expect(clerk.button('茶叶')).toBeVisible()

  // Who gives the right may take it back while it is used.
  await top.getByRole('checkbox', { name: '店铺分类' }).tap()
  await Promise.all([page.waitForResponse('**/saveOrgBizEmployeePermission'), tap('保存')])
  await expect(clerk.top.getByText('您没有该操作权限')).toBeVisible()
  await expect(clerk.button('茶叶')).toBeHidden()
})
