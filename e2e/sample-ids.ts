import type { Page } from '@playwright/test'
import type { Ask, Path } from '@contract/index'
import { call, samplePhones } from './harness'

type Ids = Record<string, string>

/** The ids in an answer: its own, and those of the first of each list in it. */
function idsIn(answer: unknown): Ids {
  if (Array.isArray(answer)) return idsIn(answer[0])
  if (!answer || typeof answer !== 'object') return {}
  const fields = Object.entries(answer)
  const own = fields.filter(
    ([name, value]) => /(Id|Code|No)$/.test(name) && value && typeof value !== 'object',
  )
  return Object.assign({}, ...fields.map(([, value]) => idsIn(value)), Object.fromEntries(own))
}

const { manager } = samplePhones
const start = { pageNo: 1, pageSize: 1 }
const any = { ...start, state: '' } as const

/** Where the sample manager, who has something of everything, finds what pages show: as a person, seller and buyer. */
const lists: Record<'person' | 'organisation' | 'purchase', { [P in Path]?: Ask<P> }> = {
  person: {
    'activity/plat-activity/listPlatActivity': { myIdentyType: 1 },
    'friends/queryPersonalContacts': {},
    'friends-apply/queryReceiveApply': { identyType: 1 },
    'receiver-address/listReceiverAddress': {},
    'serviceProvider/personalServiceProvider/queryOrgServiceOfAccount': {},
    'shop-order/after-sales/pageMyAfterSalesShop': any,
    'shop-order/pagePersonalShopOrder': any,
    'quick-trade/order/pagePersonalQuickOrder': { ...any, payState: '' },
  },
  organisation: {
    'mgr/shop/goods/pageShopGoods': { ...any, goodsName: '', orderType: '', salesOver: '' },
    'mgr/org/org-employee/listApply': {},
    'mgr/org/org-team/getOrgTeams': {},
    'mgr/org/org-customer/listOrgCustomer': {},
    'mgr/org/org-service/listOrgService': {},
    'mgr/org/address/org-address/getOrgAddressList': {},
    'mgr/finance/shop/pageShopSettle': start,
    'mgr/shop/after-sales-shop/pageAfterSalesShop': any,
    'mgr/shop/shop-order/pageShopOrder': any,
    'mgr/shop/shopGoodsResource/listShopGoodsResource': { resourceType: 1 },
    'mgr/shop/shopGoodsSort/listShopGoodsSort': { level: 1, pid: -1 },
    'mgr/quickTrade/quickGoods/listQuickGoods': { quickGoodsName: '', state: null },
    'mgr/quick-trade/after-sales/pageAfterSalesQuick': any,
    'mgr/quick-trade/order/pageQuickOrder': {
      ...any,
      payState: '',
      buyerType: '',
      buyerCode: '',
      buyerOrgCode: '',
    },
  },
  purchase: {
    'mgr/org/org-service/listOrgService': {},
    'mgr/purchase/quick-trade/order/pagePurchaseQuickOrder': { ...any, payState: '', sellerOrgCode: '' },
  },
}

/** The ids of that, by the names that pages give them. A new page may need a line above. */
export async function sampleIds(page: Page) {
  const own = idsIn(await call(page, manager, 'org/query/getUserOrg', {}))
  const gather = async (side: keyof typeof lists) => {
    const ids: Ids = {}
    for (const [path, ask] of Object.entries(lists[side])) {
      const answer = await call(
        page,
        manager,
        path as Path,
        ask as never,
        side === 'person' ? '' : own.orgCode,
      )
      Object.assign(ids, idsIn(answer))
    }
    const {
      friendsApplyId: applyId = '',
      shopGoodsSortId: pid = '',
      shopGoodsResourceId: resourceId = '',
      userAccountNo: targetUserAccountNo = '',
    } = ids
    const invitation = { platActivityId: '1', activityJoinId: own.shopCode! }
    const named = { applyId, pid, sortId: pid, resourceId, targetUserAccountNo, ...invitation }
    return { ...ids, ...own, ...named, orgBizType: '1', categoryId: '1010101' }
  }
  return {
    person: await gather('person'),
    organisation: await gather('organisation'),
    purchase: await gather('purchase'),
  }
}
