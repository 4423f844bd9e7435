import type { StorefrontCalls } from '@contract/storefront'
import type { Handlers } from '../../call'
import { favourite } from './favourite'
import { goodsPage } from './goods'
import { search } from './search'
import { shopPage } from './shop'
import { supply } from './supply'

export const storefront: Handlers<StorefrontCalls> = {
  ...favourite,
  ...goodsPage,
  ...search,
  ...shopPage,
  ...supply,
}
