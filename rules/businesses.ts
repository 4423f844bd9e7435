/** What the businesses are called that an organisation can open, by their numbers. */
export const businessNames: Record<number, string> = {
  1: '店铺',
  2: '供应',
  3: '采购',
  4: '库存',
  7: '商品交易',
}

/** Their drawings. */
export const businessIcons: Record<number, string> = {
  1: 'shop',
  2: 'supply',
  3: 'purchase-list',
  4: 'goods',
  7: 'quick-trade',
}

/** The field of an employee that tells whether they manage a business. */
export const managerFields = {
  1: 'shopManager',
  2: 'supplyManager',
  3: 'purchaseManager',
  4: 'stockManager',
  7: 'quickManager',
} as const

/** Whether staff are given single rights in a business; in the others its managers do all. */
export const hasRights = (type: number) => [1, 3, 7].includes(type)

/** The front desk, whose people outsiders see as the organisation's contacts, is a business without a manager. */
export const frontDesk = 6
