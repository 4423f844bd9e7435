import { pick } from '@rules/pick'
import { atFirstStart, collection } from '../../../database'
import { newNo } from '../../../random'
import { tellChange } from '../../../reach'
import { refuse } from '../../../refuse'
import type { Identity } from '../../identity/identity'
import { employees } from '../../organisation/employee'
import { staffWith } from '../../organisation/employee-business'
import { business } from '../../organisation/organisation'
import { goods, skus } from '../goods/goods'

/** So many pieces of one kind of goods, in a cart. */
export interface CartLine {
  cartLineId: string
  /** Whose cart it is, and what for. */
  cart: string
  skuCode: string
  cartNum: number
  /** The price that staff have set for the buyer, or at which supplied goods were put aside; 0 for the usual one. */
  setPrice: number
}

const cartLines = collection<CartLine>('cartLine', 'cartLineId')

/** What a person has put aside in the mall; and what they buy at once, without the cart. */
export const mallCart = (userAccountNo: string) => `mall ${userAccountNo}`
export const buyNowCart = (userAccountNo: string) => `now ${userAccountNo}`
/** What an employee puts together for a buyer, or for whoever gets to see it. */
export const offerCart = (orgEmployeeNo: string, buyer?: Identity) =>
  `sell ${orgEmployeeNo} ${buyer ? 2 : 3} ${buyer?.identyCode ?? ''}`
/** What the staff of a shop put together for a person. */
export const madeCart = (orgCode: string, userAccountNo: string) => `made ${orgCode} ${userAccountNo}`
/** What an identity has put aside of what it is supplied with. */
export const supplyCart = (identyCode: string) => `supply ${identyCode}`
/** What somebody would like to have from an organisation, whoever of its employees sells it to them. */
export const wishCart = (identyCode: string, orgCode: string) => `buy ${identyCode} ${orgCode}`

// Wishes were once kept apart by who was to sell.
atFirstStart('wishes of all sellers', () => {
  for (const { cartLineId, cart, skuCode } of cartLines.select("WHERE body ->> 'cart' GLOB 'buy * * *'")) {
    const [, identyCode = '', orgCode = ''] = cart.split(' ')
    const joined = wishCart(identyCode, orgCode)
    if (cartLines.find({ cart: joined, skuCode })) cartLines.remove(cartLineId)
    else cartLines.change(cartLineId, { cart: joined })
  }
})

/** What is told of the goods in a line, whatever the cart is for. */
export function goodsInLine({ skuCode, cartNum }: Readonly<CartLine>) {
  const sku = skus.get(skuCode)!
  const { goodsName, mainImgUrl } = goods.get(sku.goodsCode)!
  return {
    ...pick(sku, 'goodsCode', 'goodsSkuCode', 'specValue', 'sellPrice', 'saleNum', 'minBuyNum'),
    goodsName,
    skuImgUrl: sku.skuImgUrl || mainImgUrl,
    cartNum,
  }
}

/** So many kinds of goods a cart holds. What is bought at once takes no room. */
const most = 200
const isFull = (cart: string) => !cart.startsWith(buyNowCart('')) && cartLines.count({ cart }) >= most

export const countCart = (userAccountNo: string) => cartLines.count({ cart: mallCart(userAccountNo) })

export const linesOf = (cart: string) => cartLines.filter({ cart })

/** The lines of a cart with these ids; those that are gone, or belong to somebody else, are missing. */
export const linesWith = (cart: string, ids: string[]) =>
  [...new Set(ids)].flatMap((id) => cartLines.get(id) ?? []).filter((line) => line.cart === cart)

/** The cart in which staff of a shop have a line; refuses those of others. */
export function madeCartOf(orgCode: string, cartLineId: string) {
  const { cart = '' } = cartLines.get(cartLineId) ?? {}
  if (!cart.startsWith(madeCart(orgCode, ''))) throw refuse('商品已从购物单移除')
  return cart
}

/** The text of a cart begins with what it is for and whose it is. Phones know a person's carts by the first alone. */
function tellCart(cart: string) {
  const [kind = '', code = ''] = cart.split(' ')
  const people =
    kind === 'made'
      ? staffWith(code, business.shop, 'madeOrders')
      : [employees.get(code)?.userAccountNo ?? code]
  tellChange('cart', kind, people)
}

/** Sets how many pieces of a kind a cart holds. */
export function setLine(cart: string, skuCode: string, cartNum: number) {
  tellCart(cart)
  const line = cartLines.find({ cart, skuCode })
  return line
    ? cartLines.change(line.cartLineId, { cartNum })
    : cartLines.add({ cartLineId: newNo(), cart, skuCode, cartNum, setPrice: 0 })
}

/** Sets what a line costs this buyer. */
export function priceLine(cart: string, cartLineId: string, setPrice: number) {
  if (!linesWith(cart, [cartLineId]).length) throw refuse('商品已从购物单移除')
  cartLines.change(cartLineId, { setPrice })
  tellCart(cart)
}

/** Puts goods into a cart, in place of those that are there or, with `adds`, on top of them. Refuses more than can be sold. */
export function putInCart(cart: string, skuCode: string, cartNum: number, { adds = false } = {}) {
  const before = cartLines.find({ cart, skuCode })?.cartNum ?? 0
  const num = adds ? before + cartNum : cartNum
  const { saleNum = 0, minBuyNum = 1 } = skus.get(skuCode) ?? {}
  if (!Number.isInteger(cartNum) || cartNum < 1 || num > 999_999) throw refuse('购买数量有误')
  // A number above the stock can be lowered step by step.
  if (num > before && num > saleNum) throw refuse(`库存不足，最多可购买${saleNum}件`)
  if (num < minBuyNum) throw refuse(`最低购买数为：${minBuyNum}`)
  if (!before && isFull(cart)) throw refuse(`最多放入${most}种商品，请先删除不需要的`)
  return setLine(cart, skuCode, num)
}

export function dropLines(lines: readonly CartLine[]) {
  new Set(lines.map(({ cart }) => cart)).forEach(tellCart)
  for (const { cartLineId } of lines) cartLines.remove(cartLineId)
}
