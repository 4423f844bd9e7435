import type { FinanceCalls } from '@contract/finance'
import type { Handlers } from '../call'
import { newestPage } from '../page'
import { settlementOf, settlements } from '../records/trade/settlement'

export const finance: Handlers<FinanceCalls> = {
  'mgr/finance/shop/pageShopSettle'({ employee: { orgCode }, ask }) {
    const page = newestPage(settlements, { orgCode, trade: 'shop' }, ask)
    return {
      ...page,
      records: page.records.map(({ orgCode: _, trade: _trade, ...settlement }) => settlement),
    }
  },
  'mgr/finance/shop/getShopSettle': ({ employee, ask }) => settlementOf(employee.orgCode, ask.settleOrderNo),
}
