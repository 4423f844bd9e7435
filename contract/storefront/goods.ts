import type { GoneGoods, GoodsDetail } from '../goods'
import type { OrderCustomerService } from '../mall'

interface OneGoods {
  goodsCode: string
}

/** Reading about goods. */
export interface GoodsPageCalls {
  'goods/getGoodsDetail': { ask: OneGoods; data: GoodsDetail | GoneGoods }
  'customer-service/getGoodsCustomerServiceList': { ask: OneGoods; data: OrderCustomerService[] }
}
