import type { Page } from '@playwright/test'
import { aid, call, expect, newPhone, openPage, signIn, test, topScreen } from '../harness'

async function openAt(opened: Promise<Page>, url: string) {
  const page = await opened
  await openPage(page, url)
  return page
}

/** Somebody new looks at sample goods. */
async function lookAt(page: Page, goodsName: string) {
  const phone = newPhone()
  await signIn(page, phone)
  const ask = { keyword: goodsName, orderType: 1, pageNo: 1, pageSize: 1 }
  const { records } = await call(page, phone, 'goods-search/searchGoodsList', ask)
  await openPage(page, `/pages/open/shop/goods/goods-show?goodsCode=${records[0]!.goodsCode}`)
  return phone
}

test('the kinds of some goods rule each other out; what was chosen stays, and goes into the cart or is bought', async ({
  page,
  top,
}) => {
  await lookAt(page, '龙井茶 自选等级与净含量')
  await top.getByRole('button', { name: '可选 等级/净含量' }).tap()
  const sheet = top.getByRole('dialog', { name: '选择规格' })
  const tap = (name: string) => sheet.getByRole('button', { name, exact: true }).tap()
  await tap('立即购买')
  await expect(page.getByText('请选择:等级')).toBeVisible()
  await tap('特级')
  await tap('250克')
  await expect(sheet.getByRole('button', { name: '已售罄' })).toBeDisabled()
  await tap('一级')
  await tap('增加')
  await expect(sheet.getByRole('button', { name: '修改数量' })).toHaveText('2')
  await page.goBack()
  await expect(top.getByRole('button', { name: '已选 一级,250克' })).toBeVisible()

  await top.getByRole('button', { name: '加入购物车' }).first().tap()
  await expect(sheet.getByRole('button', { name: '修改数量' })).toHaveText('2')
  await tap('加入购物车')
  await expect(page.getByText('加入购物车成功')).toBeVisible()
  await expect(top.getByRole('button', { name: '1 购物车' })).toBeVisible()
  await top.getByRole('button', { name: '立即购买' }).first().tap()
  await tap('立即购买')
  await expect(top.getByRole('heading', { name: '确认下单' })).toBeVisible()
  await expect(top.getByText('一级,250克')).toBeVisible()
  await expect(top.getByText('共计：1 件商品')).toBeVisible()
})

test('who is choosing, searching or has kept goods sees at once what the shop does with them', async ({
  page,
  top,
  openPhone,
}) => {
  const { orgCode, orgShortName, shopCode, shopManager } = await aid(page, 'newOrganisation')
  const names = [`${orgShortName}云雾茶`, `${orgShortName}毛尖`]
  await aid(page, 'sell', { orgCode, goods: names.map((name) => [name, '绿茶', 'goods-01', 50, 80, 9]) })
  const phone = newPhone()
  await signIn(page, phone)
  const asked = { keyword: names[0]!, orderType: 1, pageNo: 1, pageSize: 1 }
  const { records } = await call(page, phone, 'goods-search/searchGoodsList', asked)
  const { goodsCode } = records[0]!
  const manage = <Ask extends object>(path: 'updateState' | 'updateGoodsSkuApp', ask: Ask) =>
    call(page, shopManager.phone, `mgr/shop/goods/${path}`, { goodsCode, ...ask } as never, orgCode)

  await openPage(page, `/pages/open/shop/goods/goods-show?goodsCode=${goodsCode}`)
  await top.getByRole('button', { name: '收藏' }).tap()
  await expect(page.getByText('收藏成功')).toBeVisible()
  const results = await openAt(
    openPhone(phone),
    `/pages/open/shop/goods/search/search_goods?keyword=${orgShortName}`,
  )
  const shop = await openAt(openPhone(newPhone()), `/pages/open/shop/shop-index?shopCode=${shopCode}`)
  const kept = await openAt(openPhone(phone), '/pages/mgr/personal/collect/collect-goods-list')
  await expect(topScreen(results).getByRole('article')).toHaveCount(2)
  await expect(topScreen(shop).getByText(names[0]!)).toBeVisible()
  await expect(topScreen(kept).getByText(names[0]!)).toBeVisible()

  await top.getByRole('button', { name: '可选 包装' }).tap()
  const sheet = top.getByRole('dialog', { name: '选择规格' })
  const gift = sheet.getByRole('button', { name: '礼盒装' })
  await gift.tap()
  await expect(sheet).toContainText('¥80')
  const changeGift = async (fields: object) => {
    const own = await call(page, shopManager.phone, 'mgr/shop/goods/getGoodsDetail', { goodsCode }, orgCode)
    const { goodsSkuCode, sellPrice, marketPrice } = own.goodsSkus.find(
      ({ specValue }) => specValue === '礼盒装',
    )!
    const sku = {
      goodsSkuCode,
      sellPrice,
      marketPrice,
      minBuyNum: 1,
      state: 1,
      imgState: 0,
      skuImgFileName: '',
    }
    return manage('updateGoodsSkuApp', {
      goodsSkus: JSON.stringify([{ ...sku, ...fields }]),
      seen: own.seen,
    })
  }
  await changeGift({ sellPrice: 70 })
  await expect(sheet).toContainText('¥70')
  await changeGift({ state: 0 })
  await expect(sheet).toContainText('¥50')
  await gift.tap()
  await expect(gift).toBeDisabled()

  await manage('updateState', { state: 0 })
  await expect(sheet.getByRole('button', { name: '商品已下架' })).toBeDisabled()
  await expect(topScreen(results).getByRole('article')).toHaveText([new RegExp(names[1]!)])
  await expect(topScreen(shop).getByText(names[0]!)).toHaveCount(0)
  await expect(topScreen(kept).getByText('已下架')).toBeVisible()
})

test('what is sold out says so where it is found, in its shop and on its page', async ({ page, top }) => {
  const { orgCode, orgShortName, shopCode } = await aid(page, 'newOrganisation')
  const name = `${orgShortName}毛尖`
  await aid(page, 'sell', { orgCode, goods: [[name, '绿茶', 'goods-01', 50, 50, 0]] })
  await signIn(page, newPhone())
  await openPage(page, `/pages/open/shop/shop-index?shopCode=${shopCode}`)
  await expect(top.getByRole('button', { name })).toContainText('已售罄')
  await openPage(page, `/pages/open/shop/goods/search/search_goods?keyword=${name}`)
  await expect(top.getByRole('article')).toContainText('已售罄')
  await top.getByRole('button', { name: /^已售罄/ }).tap()
  await expect(top.getByRole('heading', { name })).toBeVisible()
  // What there was, and for how much, can still be looked at.
  await top.getByRole('button', { name: /^可选.*已售罄/ }).tap()
  await expect(top.getByRole('dialog', { name: '选择规格' })).toContainText('¥50')
})

test('goods that were opened without a network can be chosen once there is one', async ({
  page,
  top,
  context,
}) => {
  await signIn(page, newPhone())
  await openPage(page, '/pages/open/shop/goods/search/search_goods?keyword=龙井茶 自选等级')
  const row = top.getByRole('article').first()
  await row.tap()
  await expect(top.getByRole('button', { name: '可选 等级/净含量' })).toBeVisible()
  await page.goBack()
  await context.setOffline(true)
  await row.tap()
  await top.getByRole('button', { name: '加入购物车' }).tap()
  const sheet = top.getByRole('dialog', { name: '选择规格' })
  await expect(sheet.getByLabel('加载中')).toBeVisible()
  await expect(top.getByText('未填写')).toBeHidden()
  await context.setOffline(false)
  await sheet.getByRole('button', { name: '特级' }).tap()
})

test('a shop is followed on all phones of a person, and left on another one', async ({
  page,
  top,
  openPhone,
}) => {
  const { orgCode, orgShortName, shopCode, mainManager } = await aid(page, 'newOrganisation')
  const shop = `/pages/open/shop/shop-index?shopCode=${shopCode}`
  const phone = newPhone()
  const list = await openAt(openPhone(phone), '/pages/mgr/personal/collect/collect-shop-list')
  await expect(list.getByText('您还没有关注任何店铺')).toBeVisible()
  const other = await openAt(openPhone(phone), shop)
  await signIn(page, phone)
  await openPage(page, shop)
  await top.getByRole('button', { name: '关注' }).tap()
  await expect(topScreen(other).getByRole('button', { name: '已关注' })).toBeVisible()
  await expect(list.getByText(orgShortName)).toBeVisible()
  const told = { shopName: '龙井山居', shopIntro: '', areaId: '330106', address: '龙井路1号' }
  const { seen } = await call(page, mainManager.phone, 'mgr/shop/getShopInfo', {}, orgCode)
  const change = { ...told, logoType: 'normal', seen } as const
  await call(page, mainManager.phone, 'mgr/shop/shop-setting/updateShopInfo', change, orgCode)
  await expect(list.getByText('龙井山居')).toBeVisible()
  await topScreen(other).getByRole('button', { name: '已关注' }).tap()
  await expect(top.getByRole('button', { name: '关注', exact: true })).toBeVisible()
  await expect(list.getByText('您还没有关注任何店铺')).toBeVisible()
})
