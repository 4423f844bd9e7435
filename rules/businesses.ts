/** What the businesses are called that an organisation can open, by their numbers. */
export const businessNames: Record<number, string> = {
  1: '店铺',
  2: '供应',
  3: '采购',
  4: '库存',
  7: '商品交易',
}
