import type { AsSeen, Flag, Nothing, PageAsk, PageData, Seen } from '../calls'

/** One kind of what an organisation sells in chats. */
export interface QuickGoodsSku {
  quickGoodsSkuCode: string
  skuName: string
  /** 0 while there is none: the seller names it for each order. */
  sellPrice: number
  /** The fewest that can be ordered. */
  minSellNum: number
  /** 1 on sale. */
  state: Flag
}

export interface QuickGoods {
  quickGoodsCode: string
  quickGoodsName: string
  /** 1 on the shelf. */
  state: Flag
  quickGoodsSkuList: QuickGoodsSku[]
}

interface GoodsSearch {
  quickGoodsName: string
  state: Flag | null
}

/** How buyers may pay an organisation. */
interface QuickPaySet {
  allowOnlinePay: Flag
  allowOrgPay: Flag
  /** With marks. */
  desc: string
}

interface ServiceEmployee {
  orgEmployeeNo: string
  employeeName: string
  employeeLogo: string
  mainManager: Flag
  subManager: Flag
}

/** What staff settle once for all that their organisation sells in chats. */
export interface ManageCalls {
  /** All at once, as older phones ask for them. */
  'mgr/quickTrade/quickGoods/listQuickGoods': { ask: GoodsSearch; data: QuickGoods[] }
  'mgr/quickTrade/quickGoods/pageQuickGoods': { ask: GoodsSearch & PageAsk; data: PageData<QuickGoods> }
  'mgr/quickTrade/quickGoods/getQuickGoodsDetail': {
    ask: { quickGoodsCode: string }
    data: QuickGoods & Seen
  }
  /** The kinds as JSON: those with the `type` "add" are new, and may bring their code, those with "update" have changed. */
  'mgr/quickTrade/quickGoods/saveQuickGoods': {
    ask: { quickGoodsName: string; quickGoodsSkuJson: string }
    data: null
  }
  'mgr/quickTrade/quickGoods/updateQuickGoods': {
    ask: { quickGoodsCode: string; quickGoodsName: string; quickGoodsSkuJson: string } & AsSeen
    data: null
  }
  'mgr/quickTrade/quickGoods/updateQuickGoodsState': {
    ask: { quickGoodsCode: string; state: Flag }
    data: null
  }

  /** The trade, and its branch. `linkUrl` is the page that comes next. */
  'mgr/quickTrade/quick-trade-apply/applyQuickTrade': {
    ask: { professionIds: string[] }
    data: { linkUrl: string }
  }
  'mgr/quickTrade/quick-trade/getQuickTrade': {
    ask: Nothing
    data: {
      quickTrade: {
        professionId: string
        professionName: string
        areaId: string
        /** Separated by commas. */
        mergerName: string
        marketName: string
      }
      customerServiceIm: string
    }
  }
  'mgr/quickTrade/quick-trade/joinPlan': { ask: { areaId: string; marketId: string }; data: null }
  'mgr/quickTrade/quick-trade/getQuickCustomerService': { ask: Nothing; data: ServiceEmployee }
  'mgr/quickTrade/quick-trade/getQuickEmployeeList': {
    ask: Nothing
    data: { list: ServiceEmployee[]; customerServiceEmp: ServiceEmployee }
  }
  'mgr/quickTrade/quick-trade/setQuickCustomerService': { ask: { orgEmployeeNo: string }; data: null }

  'mgr/org/org-biz-pay-set/getQuickPaySet': { ask: Nothing; data: QuickPaySet }
  'mgr/org/org-biz-pay-set/getOrgReceivingBankInfo': { ask: Nothing; data: string }
  'mgr/org/org-biz-pay-set/setOrgQuickOnlinePaySet': { ask: { allowOnlinePay: Flag }; data: null }
  'mgr/org/org-biz-pay-set/setOrgQuickOrgPaySet': { ask: { allowOrgPay: Flag }; data: null }
}
