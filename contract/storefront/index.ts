import type { FavouriteCalls } from './favourite'
import type { GoodsPageCalls } from './goods'
import type { SearchCalls } from './search'
import type { ShopPageCalls } from './shop'
import type { SupplyCalls } from './supply'

export interface StorefrontCalls
  extends FavouriteCalls, GoodsPageCalls, SearchCalls, ShopPageCalls, SupplyCalls {}
