import { aid, expect, newPhone, signIn, test, topScreen } from '../harness'

test('a buyer finds goods from the orders, asks the shop about them, takes some and follows the shop', async ({
  page,
  top,
  openPhone,
}) => {
  await signIn(page, newPhone())
  const { orgCode, orgShortName, shopManager } = await aid(page, 'newOrganisation')
  const name = `${orgShortName}云雾茶`
  await aid(page, 'sell', { orgCode, goods: [[name, '绿茶', 'goods-01', 90, 98, 5]] })
  const button = (label: string | RegExp) => top.getByRole('button', { name: label, exact: true })

  await page.goto('/')
  await button('我的订单').tap()
  await button('找商品').tap()
  await button('搜索商品').tap()
  await top.getByRole('textbox').fill(orgShortName)
  await button(name).tap()
  await top.getByRole('article').getByText(name).tap()

  await expect(top.getByRole('heading', { name })).toBeVisible()
  await button('收藏').tap()
  await expect(page.getByText('收藏成功')).toBeVisible()
  await button('客服').tap()
  const panel = top.getByRole('region', { name: '咨询的商品' })
  await expect(panel).toContainText(name)
  await panel.getByRole('button', { name: '发 送' }).tap()
  await expect(panel).toBeHidden()
  await expect(top.getByText('￥ 90')).toBeVisible()
  const staff = await openPhone(shopManager.phone)
  await topScreen(staff).getByRole('button', { name: '切换身份' }).tap()
  await staff.getByRole('dialog', { name: '切换身份' }).getByRole('button', { name: orgShortName }).tap()
  await staff.getByRole('button', { name: '[商品消息]' }).tap()
  await expect(staff.getByText('￥ 90')).toBeVisible()

  await page.goBack()
  await button('加入购物车').tap()
  const sheet = top.getByRole('dialog', { name: '选择规格' })
  await sheet.getByRole('button', { name: '标准装' }).tap()
  await sheet.getByRole('button', { name: '加入购物车' }).tap()
  await expect(button('1 购物车')).toBeVisible()

  await button('店铺').tap()
  await button('关注').tap()
  await expect(button('已关注')).toBeVisible()
  await button('商品').tap()
  await expect(top.getByText(name).last()).toBeVisible()
  for (let back = 0; back < 3; back++) await page.goBack()

  await button('收藏的店铺').tap()
  await top.getByRole('button', { name: '操作' }).tap()
  await top.getByText(orgShortName).tap()
  await expect(button('取消 关注')).not.toBeInViewport()
  await top.getByRole('button', { name: '操作' }).tap()
  await button('取消 关注').tap()
  await expect(top.getByText('您还没有关注任何店铺')).toBeVisible()
  await page.goBack()
  await button('收藏的商品').tap()
  await button('取消收藏').tap()
  await expect(top.getByText('暂无商品收藏')).toBeVisible()
})
