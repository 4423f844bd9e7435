import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { closeDatabase, openDatabase, sql } from '../database'
import { addEmployee } from '../records/organisation/employee'
import { addOrganisation, business, orgSearch } from '../records/organisation/organisation'
import { findGoods } from '../records/trade/goods/goods-view'
import { openShop, shopOf, shops, shopServiceOf } from '../records/trade/shop'
import { supplyGoodsDetail } from '../records/trade/goods/supply'
import { linesOf, setLine, wishCart } from '../records/trade/mall/cart'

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

test('who had a shop, or goods to supply, before these were kept in full still has them', () => {
  const { orgCode } = addOrganisation({
    orgCode: '1',
    orgName: '青山茶行',
    shopCode: '88',
    openBusinesses: [business.shop],
  })
  addEmployee({ orgCode, userAccountNo: '7', employeeName: '方圆', shopManager: 1 })
  const old = { supplyGoodsCode: '5', supplyGoodsName: '龙井', minSellPrice: 88, maxSellPrice: 128 }
  const body = JSON.stringify({ ...old, orgCode, saleTotal: 6, mainImgUrl: '/a.png', threeCategoryId: 10101 })
  sql('INSERT INTO supplyGoods (id, body) VALUES (?, ?)', '5', body)
  // Organisations were not always found by their names.
  sql("INSERT INTO organisationByage (organisationByage) VALUES ('delete-all')")
  restart()
  restart()
  expect(orgSearch.find('青山', 'age', {}).records).toMatchObject([{ orgCode }])
  expect([shops.count(), shopOf(orgCode)]).toMatchObject([1, { shopCode: '88', shopName: '青山茶行' }])
  expect(shopServiceOf(shopOf(orgCode))).toMatchObject([{ employeeName: '方圆' }])
  const { records } = findGoods({ orgCode, supplied: true }, { pageNo: 1, pageSize: 9 })
  expect(records).toMatchObject([{ goodsName: '龙井', state: 0 }])
  const own = { identyType: 2, identyCode: '', orgCode } as const
  expect(supplyGoodsDetail(records[0]!.goodsCode, [own])).toMatchObject({
    threeCategoryId: 10101,
    goodsSkus: [{ sellPrice: 88, saleNum: 6 }],
  })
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
  restart()
  expect(linesOf(wishCart('8', '1')).map(({ skuCode, cartNum }) => [skuCode, cartNum])).toEqual([
    ['tea', 2],
    ['cup', 4],
  ])
})
