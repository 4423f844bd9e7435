import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { closeDatabase, openDatabase, sql } from '../database'
import { addOrganisation } from '../records/organisation/organisation'
import { openShop, shopServiceOf } from '../records/trade/shop'
import { linesOf, setLine, wishCart } from '../records/trade/mall/cart'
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
