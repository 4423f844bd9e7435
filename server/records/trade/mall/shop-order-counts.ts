import { ShopOrderState } from '@contract/mall'
import { sql } from '../../../database'
import { tellStaffCount } from '../../organisation/employee-business'
import { business } from '../../organisation/organisation'
import type { StoredShopOrder } from './shop-order'

/** How many orders a shop has to send, and may: badges need no more than a thousand. */
export const countShopDeals = (orgCode: string) =>
  sql<{ count: number }>(
    `SELECT count(*) AS count FROM (
      SELECT 1 FROM shopOrder WHERE body -> 'orgCode' = ? AND body -> 'state' = '${ShopOrderState.toShip}' AND NOT EXISTS (
        SELECT 1 FROM json_each(body, '$.shopOrderGoodsList') WHERE value ->> 'disputed'
      ) LIMIT 1000)`,
    // As JSON, as it stands in the index of the lists.
    JSON.stringify(orgCode),
  )[0]!.count

/** Puts this number on the badges of the shop. */
export const tellShopDeals = ({ orgCode }: Readonly<StoredShopOrder>) =>
  tellStaffCount('orgShopOrderDeal', countShopDeals(orgCode), orgCode, business.shop, 'orders')
