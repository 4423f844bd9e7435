import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { findByUserName, register } from './records/account/account'
import { addOrganisation } from './records/organisation/organisation'
import { openShop, shops } from './records/trade/shop'
import { startServer } from './tests/testing'

/** The digits that are drawn next; random ones once there are none. */
const next = vi.hoisted(() => [] as number[])
vi.mock('node:crypto', async (load) => {
  const crypto = await load<typeof import('node:crypto')>()
  return { ...crypto, randomInt: (most: number) => next.shift() ?? crypto.randomInt(most) }
})

let server: Awaited<ReturnType<typeof startServer>>
beforeAll(async () => void (server = await startServer()))
afterAll(() => server.app.close())

/** Does something twice, while the same digits are drawn. */
const twice = <Made>(make: (time: number) => Made) =>
  [1, 2].map((time) => {
    next.splice(0, next.length, ...Array<number>(18).fill(7))
    return make(time)
  })

test('a number that somebody has is given to nobody else', () => {
  for (const { userAccountNo, userName } of twice((time) => register({ phone: `1650000000${time}` })))
    expect(findByUserName(userName)).toMatchObject({ userAccountNo })

  const orgs = [1, 2].map((time) => addOrganisation({ orgCode: `twice-${time}`, orgName: `同号${time}` }))
  for (const { orgCode, shopCode } of twice((time) => openShop(orgs[time - 1]!.orgCode)))
    expect(shops.get(shopCode)).toMatchObject({ orgCode })
})
