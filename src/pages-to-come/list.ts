/** Pages whose screen is not built yet; each leaves the list with its screen. */
export const pagesToCome = [
  '/pages/mgr/finance/quick-trade/quick-trade-income/org-quick-trade-settle-detail',
  '/pages/mgr/finance/quick-trade/quick-trade-income/org-quick-trade-settle-list',
]
