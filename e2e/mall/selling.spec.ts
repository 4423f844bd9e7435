import type { Page } from '@playwright/test'
import type { Ask, Path } from '@contract/index'
import { aid, call, expect, fingers, loseAnswer, newPhone, openPage, pick, test, topScreen } from '../harness'

/** What one phone shows, and what is tapped there. */
function hand(page: Page) {
  const top = topScreen(page)
  const button = (name: string | RegExp) => top.getByRole('button', { name, exact: true })
  const tap = (name: string | RegExp) => button(name).tap()
  const confirm = (name = '确认') => top.getByRole('dialog').getByRole('button', { name, exact: true }).tap()
  /** What others do is seen by itself. */
  const sees = (text: string | RegExp) => expect(top.getByText(text).last()).toBeVisible()
  return { page, top, button, tap, confirm, sees, back: () => page.goBack() }
}

test('a clerk makes an order in a chat, which goes its whole way, and each step is on the other phone', async ({
  page,
  openPhone,
}) => {
  const { orgCode, shopManager, orgShortName } = await aid(page, 'newOrganisation')
  const { skuCodes } = await aid(page, 'sell', {
    orgCode,
    goods: [['西施壶', '茶壶', 'goods-15', 460, 460, 9]],
  })
  expect(skuCodes).toHaveLength(1)
  const phone = newPhone()
  await aid(page, 'signIn', { phone })
  await aid(page, 'changeAccount', { phone, nickName: '何佳怡' })
  const { records } = await call(page, phone, 'goods-search/pageShopGoods', {
    orgCode,
    goodsName: '',
    orderType: '',
    pageNo: 1,
    pageSize: 9,
  })

  const buyer = hand(await openPhone(phone))
  const clerk = hand(await openPhone(shopManager.phone))
  await clerk.tap('切换身份')
  await clerk.tap(new RegExp(orgShortName))

  // The customer asks about goods.
  await openPage(buyer.page, `/pages/open/shop/goods/goods-show?goodsCode=${records[0]!.goodsCode}`)
  await buyer.tap('客服')
  await buyer.top.getByPlaceholder('说点什么').fill('能便宜一点吗')
  await buyer.tap('发送')
  await clerk.top.locator('.conversations').getByRole('button', { name: '何佳怡' }).tap()
  await clerk.sees('能便宜一点吗')

  // The clerk sends other goods, and makes an order.
  await clerk.tap('商城店铺')
  await clerk.top.getByRole('button', { name: '店铺商品' }).tap()
  await clerk.tap('发送')
  await buyer.sees('西施壶')
  await clerk.tap('商城店铺')
  await clerk.top.getByRole('button', { name: '店铺制单' }).tap()
  await clerk.tap('加入购物单')
  const kinds = clerk.top.getByRole('dialog', { name: '选择规格' })
  await kinds.getByRole('button', { name: '加入购物单' }).tap()
  await expect(clerk.page.getByText(/^请选择:/)).toBeVisible()
  await kinds.locator('.chip-row button').first().tap()
  await kinds.getByRole('button', { name: '加入购物单' }).tap()
  await clerk.sees('已选：1件商品')
  await clerk.tap('买家购物单')
  await clerk.tap('修改销售价格')
  const price = clerk.top.getByRole('dialog', { name: '修改销售价格' })
  // What is typed after a tap replaces the price, wherever the finger was.
  await price.getByRole('textbox').tap()
  await clerk.page.keyboard.type('399.9')
  await price.getByRole('button', { name: '确认修改' }).tap()
  await clerk.sees('合计：¥399.9')
  await clerk.tap('修改运费')
  const postage = clerk.top.getByRole('dialog', { name: '修改运费' })
  await postage.getByRole('textbox').fill('5.5')
  await postage.getByRole('button', { name: '确认修改' }).tap()
  await clerk.sees('合计：¥405.4')
  await clerk.tap('创建订单')
  await expect(clerk.page.getByText('请选择收货地址', { exact: true }).last()).toBeVisible()
  await call(
    page,
    shopManager.phone,
    'mgr/org/address/org-relation-address/addOrgRelationAddress',
    {
      identyType: 1,
      identyCode: (await call(page, phone, 'account/getAccountBase', {})).userAccountNo,
      linkerName: '何佳怡',
      mobilePhone: '13800000009',
      areaId: '330106008',
      address: '龙井路1号',
    },
    orgCode,
  )
  await clerk.top.getByRole('button', { name: /请选择收货地址/ }).tap()
  await clerk.top.getByText('龙井路1号').tap()
  await clerk.sees(/何佳怡 13800000009/)
  await clerk.tap('创建订单')
  await clerk.sees(/已为买家:何佳怡制单成功/)
  await clerk.tap('返回聊天')
  await clerk.tap('商城店铺')
  await clerk.top.getByRole('button', { name: '店铺订单' }).tap()
  await clerk.tap('发送')

  // The customer opens it from its card, and pays.
  await buyer.sees(/订单号:/)
  await clerk.top.getByRole('button', { name: /订单号:/ }).tap()
  await clerk.sees('待付款')
  await buyer.top.getByRole('button', { name: /订单号:/ }).tap()
  await buyer.tap('去付款')
  await buyer.tap(/^支付 ¥/)
  await buyer.tap('确认付款')
  // The provider takes a while.
  await expect(buyer.top.getByRole('heading', { name: '支付成功' })).toBeVisible()
  await clerk.sees('待发货')
  await buyer.tap('查看订单')
  await buyer.sees('待发货')

  // The clerk finds it among what is to be done, and sends it.
  await clerk.back()
  await clerk.back()
  await clerk.tap('展开菜单')
  await clerk.top.getByRole('button', { name: /^1.*店铺$/ }).tap()
  await clerk.top.getByRole('button', { name: /店铺订单/ }).tap()
  await clerk.tap('去发货')
  await clerk.top.getByRole('button', { name: /^选择快递物流/ }).tap()
  await clerk.tap('没找到？自定义快递物流')
  await clerk.top.getByPlaceholder('请填写物流单号').fill('YD1001')
  await clerk.top.getByPlaceholder('请填写物流公司名称').fill('山路快运')
  await clerk.top.getByLabel('发货备注').fill('放在门卫处')
  await pick(
    clerk.page,
    clerk.top.getByRole('button', { name: '添加图片' }),
    'server/seed/pictures/avatar-01.png',
  )
  await clerk.tap('发货')
  await buyer.sees('待收货')

  // The customer traces and receives it, and asks for some of the money.
  await buyer.tap('查看物流')
  await buyer.sees('山路快运')
  await buyer.sees('放在门卫处')
  await expect(buyer.button('图片1')).toBeVisible()
  await buyer.back()
  await buyer.tap('确认收货')
  await buyer.confirm()
  await clerk.sees('已收货')
  await buyer.top.getByRole('article').getByText('西施壶').tap()
  await buyer.tap('申请售后')
  await buyer.top.getByText('我要退款 (无需退货)').tap()
  await buyer.top.getByPlaceholder('请输入退款金额').fill('10.05')
  await buyer.tap('提交申请')
  await clerk.tap('查看退款申请')
  await clerk.sees('退款金额：¥10.05')
  await buyer.sees('“查看售后”')
  await buyer.back()
  await buyer.tap('“查看售后”')
  await buyer.sees('待商家同意')
  await clerk.tap('同意')
  await clerk.confirm()
  await buyer.sees('已完成')
})

test('a buyer shops from the chat, and sends an order there that the shop finds with the customer', async ({
  page,
  openPhone,
}) => {
  const { orgCode, shopManager, mainManager } = await aid(page, 'newOrganisation')
  const { skuCodes } = await aid(page, 'sell', {
    orgCode,
    goods: [
      ['西施壶', '茶壶', 'goods-15', 460, 460, 9],
      ['滇红金芽', '红茶', 'goods-13', 88, 88, 0],
    ],
  })
  const phone = newPhone()
  await aid(page, 'signIn', { phone })
  await aid(page, 'changeAccount', { phone, nickName: '何佳怡' })
  await aid(page, 'order', { phone, skuCode: skuCodes[0]!, num: 2, reached: 30 })
  await aid(page, 'serve', { orgEmployeeNo: mainManager.orgEmployeeNo, phone })
  const { imUserId } = await call(page, phone, 'account/getAccountBase', {})

  const buyer = hand(await openPhone(phone))
  await openPage(buyer.page, `/pages/chat/chat-jia?myUserId=${imUserId}&targetUserId=${shopManager.imUserId}`)
  await buyer.tap('商城店铺')
  await buyer.top.getByRole('button', { name: '去购物' }).tap()
  await buyer.sees('已售罄')
  const shelf = { orgCode, goodsName: '滇红', orderType: '', pageNo: 1, pageSize: 9 } as const
  const [black] = (await call(page, phone, 'goods-search/pageShopGoods', shelf)).records
  for (const state of [0, 1] as const) {
    const turned = { goodsCode: black!.goodsCode, state }
    await call(page, shopManager.phone, 'mgr/shop/goods/updateState', turned, orgCode)
    await expect(buyer.top.getByText('滇红金芽')).toBeVisible({ visible: !!state })
  }
  await buyer.top.getByPlaceholder('搜索商品').fill('西施')
  await buyer.tap('价格')
  await expect(buyer.top.getByText('滇红金芽')).toBeHidden()
  // Pulled down, the list goes by what stands in the box now.
  await buyer.tap('清空')
  const touch = await fingers(buyer.page)
  await touch('touchStart', [{ x: 60, y: 300 }])
  for (let y = 320; y <= 600; y += 20) await touch('touchMove', [{ x: 60, y }])
  await touch('touchEnd')
  await buyer.sees('滇红金芽')
  await buyer.top.getByPlaceholder('搜索商品').fill('西施')
  await buyer.page.keyboard.press('Enter')
  await expect(buyer.top.getByText('滇红金芽')).toBeHidden()
  await buyer.tap('加入购物车')
  const kinds = buyer.top.getByRole('dialog', { name: '选择规格' })
  await kinds.locator('.chip-row button').first().tap()
  await kinds.getByRole('button', { name: '加入购物车' }).tap()
  await buyer.sees('我的购物车(1)')
  await buyer.back()
  await buyer.tap('商城店铺')
  await buyer.top.getByRole('button', { name: '店铺订单' }).tap()
  await buyer.tap('发送')
  await buyer.sees(/订单号:/)

  const manager = hand(await openPhone(mainManager.phone))
  const { customerList } = await call(
    page,
    mainManager.phone,
    'mgr/org/org-customer/listOrgCustomer',
    {},
    orgCode,
  )
  await openPage(
    manager.page,
    `/pages/mgr/org/customer-manage/customer-info/personal/customer-personal-info?orgCode=${orgCode}&orgCustomerId=${customerList[0]!.orgCustomerId}`,
  )
  await manager.tap('店铺订单')
  await manager.sees('待收货')
  await manager.top.getByRole('article').getByText('西施壶').tap()
  await manager.sees('顺丰速运')
  await manager.top.getByText('快件已到达杭州西湖集散点').tap()
  await manager.sees('已揽收')
})

test('a clerk who is refused one piece more sees what is left, and finds an order of which they never heard', async ({
  page,
  openPhone,
}) => {
  const { orgCode, shopManager } = await aid(page, 'newOrganisation')
  const { skuCodes } = await aid(page, 'sell', {
    orgCode,
    goods: [['西施壶', '茶壶', 'goods-15', 460, 460, 9]],
  })
  const phone = newPhone()
  await aid(page, 'signIn', { phone })
  await aid(page, 'order', { phone, skuCode: skuCodes[0]!, num: 1, reached: 0 })
  const { userAccountNo } = await call(page, phone, 'account/getAccountBase', {})
  const asClerk = <P extends Path>(path: P, ask: Ask<P>) => call(page, shopManager.phone, path, ask, orgCode)
  await asClerk('mgr/org/address/org-relation-address/addOrgRelationAddress', {
    identyType: 1,
    identyCode: userAccountNo,
    linkerName: '何佳怡',
    mobilePhone: '13800000009',
    areaId: '330106008',
    address: '龙井路1号',
  })
  await asClerk('mgr/shop/shop-make-cart/saveShopMakeCart', {
    userAccountNo,
    goodsCode: '',
    goodsSkuCode: skuCodes[0]!,
    cartNum: 2,
    addType: 1,
  })

  const clerk = hand(await openPhone(shopManager.phone))
  await openPage(
    clerk.page,
    `/pages/mgr/shop/shop-make-cart/shop-make-cart?orgCode=${orgCode}&targetUserAccountNo=${userAccountNo}`,
  )
  await clerk.sees(/何佳怡 13800000009/)
  await aid(page, 'order', { phone, skuCode: skuCodes[0]!, num: 7, reached: 0 })
  await clerk.tap('增加')
  await expect(clerk.page.getByText('库存不足，最多可购买1件')).toBeVisible()
  await clerk.sees(/^库存不足$/)
  await clerk.tap('减少')
  await clerk.sees('合计：¥460')
  await loseAnswer(clerk.page, 'mgr/shop/shop-make-cart/saveShopOrderMakeCart')
  await clerk.tap('创建订单')
  await clerk.sees('商品已下单或已从购物单移除')
  await clerk.tap('查看订单')
  await expect(clerk.top.getByRole('article')).toHaveCount(3)
})
