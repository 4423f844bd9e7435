import * as quick from '@/areas/quick-trade/orderSides'

/** Everyone who looks at quick orders, with the sample page of one order. */
const here = (side: quick.OrderSide, name: string): quick.OrderSide => ({
  ...side,
  pages: {
    ...side.pages,
    detail: `/e2e/trade/quick-order?side=${name}`,
  },
})
const { person, purchaser, seller: quickSeller, ofOne } = quick
export const quickSides: Record<string, [string, quick.OrderSide]> = {
  seller: ['卖家', here(quickSeller('1'), 'seller')],
  person: ['个人', here(person, 'person')],
  purchaser: ['采购', here(purchaser('1'), 'purchaser')],
  sellerToOne: ['卖家·一位客户', here(ofOne(quickSeller('1'), '', person.page), 'sellerToOne')],
  personOfOne: ['个人·一家', here(ofOne(person, '', person.page), 'personOfOne')],
}
