import { expect, test } from 'vitest'
import { forbidden } from './lint-rooms.js'

test.each([
  ['src/platform/toast.ts', '@/store/appData', false],
  ['src/shell/launch.ts', '../components/page/usePage', false],
  ['src/shell/launch.ts', './token', true],
  ['src/pages/index/index.vue', '@/areas/home/TopSearch.vue', true],
  ['src/areas/mall/cart.ts', '@/areas/contacts/friend', true],
  ['src/areas/mall/cart.ts', '@/areas/quick-trade/order', false],
  ['src/areas/contacts/friend.ts', '@/areas/im/send', true],
  ['src/areas/im/send.ts', '@/areas/contacts/friend', false],
  ['server/areas/im.ts', '@contract/im', true],
  ['server/areas/im.ts', '@/areas/im/send', false],
  ['server/records/trade/cart.ts', '../account/account', true],
  ['server/records/account/account.ts', '../trade/cart', false],
  ['server/areas/mall.ts', '../records/trade/cart', true],
  ['rules/dates.ts', 'decimal.js', true],
  ['src/shell/login.test.ts', '@/pages/login/login.vue', true],
])('%s may import %s: %s', (from, source, allowed) => expect(!forbidden(from, source)).toBe(allowed))
