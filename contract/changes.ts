/** Records that stand on several pages and phones at once. */
export type RecordKind =
  | 'afterSales'
  | 'cart'
  | 'customer'
  | 'goods'
  | 'member'
  | 'offer'
  | 'organisation'
  | 'provider'
  | 'quickGoods'
  | 'quickOrder'
  | 'shop'
  | 'shopOrder'
