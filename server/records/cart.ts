import { collection } from '../database'

/** One line of a person's cart. */
interface CartLine {
  shoppingCartId: string
  userAccountNo: string
  goodsCode: string
  goodsSkuCode: string
  cartNum: number
}

const cartLines = collection<CartLine>('cartLine', 'shoppingCartId')

export const countCart = (userAccountNo: string) => cartLines.count({ userAccountNo })
