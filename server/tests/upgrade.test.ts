import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { closeDatabase, openDatabase, sql } from '../database'
import { forgetEvents } from '../im/events'
import { addOrganisation } from '../records/organisation/organisation'
import { goods, publicGoods, publish } from '../records/trade/goods/goods'
import { searchIndex } from '../records/trade/goods/goods-index'
import { goodsAt } from '../records/trade/goods/goods-view'
import { openShop, shopServiceOf } from '../records/trade/shop'
import { linesOf, setLine, wishCart } from '../records/trade/mall/cart'
import { applyForShop, payFee } from '../records/trade/mall/shop-fee'
import { owedSum } from '../records/trade/money/quick-money'
import { quickOrders, type StoredQuickOrder } from '../records/trade/quick/quick-order'

const folder = mkdtempSync(path.join(tmpdir(), 'upgrade-'))
const restart = () => {
  closeDatabase()
  openDatabase(folder)
}
beforeAll(() => openDatabase(folder))
afterAll(() => {
  closeDatabase()
  rmSync(folder, { recursive: true })
})

test('a shop whose organisation was left without a manager still opens', () => {
  const { orgCode } = addOrganisation({ orgCode: '2', orgName: '空山茶行' })
  expect(shopServiceOf(openShop(orgCode))).toEqual([])
})

test('what buyers had put aside with each seller of an organisation is in one cart now', () => {
  for (const [seller, skuCode, count] of [
    ['5', 'tea', 2],
    ['6', 'tea', 3],
    ['6', 'cup', 4],
  ] as const)
    setLine(`buy 8 1 ${seller}`, skuCode, count)
  // An older version has not noted what this one does at its first start.
  sql('DELETE FROM completed')
  restart()
  expect(linesOf(wishCart('8', '1')).map(({ skuCode, cartNum }) => [skuCode, cartNum])).toEqual([
    ['tea', 2],
    ['cup', 4],
  ])
})

test('what an older version has kept of orders without a price is not owed yet', () => {
  const kept = (quickOrderCode: string, ...prices: number[]) =>
    quickOrders.add({
      quickOrderCode,
      buyer: '8',
      state: 0,
      money: 5,
      quickOrderGoodsList: prices.map((sellPrice) => ({ sellPrice })),
    } as StoredQuickOrder)
  kept('1', 2, 3)
  kept('2', 0, 5)
  sql("UPDATE quickOrder SET body = json_remove(body, '$.open')")
  sql('DELETE FROM completed')
  restart()
  expect(owedSum('buyer', '8')).toEqual({ num: 1, money: 5 })
})

test('goods that are only supplied are told from those of the shop that are off its shelf', () => {
  const { orgCode } = addOrganisation({ orgCode: '3', orgName: '远山茶行' })
  openShop(orgCode)
  const tea = { orgCode, goodsName: '龙井', categoryId: 1010101, state: 0, withdrawn: 1 } as const
  const kinds = [{ skuAttrs: ['散装'], sellPrice: 9, stockNum: 5 }]
  const codes = [publish({ ...tea, supplied: 1 }, kinds), publish(tea, kinds)].map((one) => one.goodsCode)
  // An older version has neither noted it nor marked it in the index.
  for (const goodsCode of codes) goods.change(goodsCode, { withdrawn: 0 })
  sql('DELETE FROM completed')
  restart()
  const found = goodsAt(searchIndex({ orgCode, onlySupplied: true }).read(9, 0))
  expect(found.map(({ goodsCode }) => goodsCode)).toEqual([codes[0]])
  expect(codes.map((goodsCode) => publicGoods(goodsCode)?.goodsCode)).toEqual([undefined, codes[1]])
})

test('who has paid for a shop when its fee was called a yearly one does not pay again', () => {
  const { orgCode } = addOrganisation({ orgCode: '4', orgName: '晴川茶行' })
  const form = {
    inviteCode: '',
    shopName: '晴川',
    shopIntro: '',
    categoryId: 1,
    areaId: '330106',
    address: '1号',
  }
  const [fee] = applyForShop(orgCode, form)
  payFee(fee!.orgPayOrderCode)
  sql("UPDATE shopFee SET body = json_set(body, '$.payTitle', '店铺年费') WHERE body -> 'paid' = 'true'")
  sql('DELETE FROM completed')
  restart()
  expect(applyForShop(orgCode, form).map(({ payTitle }) => payTitle)).toEqual(['店铺保证金'])
})

test('what only one phone of a person had kept before is not forgotten', () => {
  sql("INSERT INTO imEvent VALUES ('a', 1, 'in', 'b', 'm')")
  sql("INSERT INTO imKept VALUES (1, 'a', 1)")
  sql('DELETE FROM completed')
  restart()
  expect(forgetEvents(0, 9)).toEqual([])
})
