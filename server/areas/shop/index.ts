import type { ShopCalls } from '@contract/shop'
import type { Handlers } from '../../call'
import { goods } from './goods'
import { publish } from './publish'
import { staff } from './staff'
import { window } from './window'

export const shop: Handlers<ShopCalls> = { ...publish, ...goods, ...window, ...staff }
