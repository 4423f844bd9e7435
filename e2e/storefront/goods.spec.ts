import type { Page } from '@playwright/test'
import { aid, call, expect, newPhone, openPage, signIn, test } from '../harness'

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

test('goods that have left the shelf under the eyes of a buyer go into no cart, and say so', async ({
  page,
  top,
}) => {
  const { shopManager, orgCode } = await aid(page, 'newOrganisation')
  const goodsName = `限量龙井${orgCode}`
  await aid(page, 'sell', { orgCode, goods: [[goodsName, '绿茶', 'goods-01', 128, 128, 20]] })
  const phone = await lookAt(page, goodsName)
  await top.getByRole('button', { name: '加入购物车' }).tap()
  const sheet = top.getByRole('dialog', { name: '选择规格' })
  await sheet.getByRole('button', { name: '标准装' }).tap()
  const goodsCode = new URL(page.url()).searchParams.get('goodsCode')!
  await call(page, shopManager.phone, 'mgr/shop/goods/updateState', { goodsCode, state: 0 }, orgCode)
  await sheet.getByRole('button', { name: '加入购物车' }).tap()
  await expect(sheet.getByRole('button', { name: '商品已下架' })).toBeDisabled()
  expect(await call(page, phone, 'shoppingcart/getShoppingcartNum', {})).toBe(0)
})
