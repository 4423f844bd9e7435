/** Records that stand on several pages and phones at once. */
export type RecordKind =
  /** Where a person has goods sent, or an organisation for itself and others. */
  | 'address'
  | 'afterSales'
  | 'cart'
  | 'codeApply'
  /** What identities are to each other, and what they have asked each other to become. */
  | 'contact'
  | 'customer'
  | 'favourite'
  | 'goods'
  | 'member'
  | 'offer'
  | 'organisation'
  /** Told to who has paid. */
  | 'payment'
  | 'provider'
  | 'quickGoods'
  | 'quickOrder'
  | 'savedSearch'
  | 'settlement'
  | 'shop'
  | 'shopOrder'
