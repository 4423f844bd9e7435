import type { Page } from '@playwright/test'
import type { Ask, Path } from '@contract/index'
import { aid, call, newPhone, samplePhones } from './harness'

type Ids = Record<string, string>
/** Calls in whose answers the ids are, and what each asks, which may take ids of those before. */
type Lists = { [P in Path]?: Ask<P> | ((ids: Ids) => Ask<P>) }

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

const start = { pageNo: 1, pageSize: 1 }
const any = { ...start, state: '' } as const
const anyPaid = { ...any, payState: '' } as const
const anybody = { buyerType: '', buyerCode: '', buyerOrgCode: '' } as const
const shared = { ...anybody, createType: 3 } as const
const customers = (customerType: 1 | 2) => ({ keywords: '', groupId: null, customerType })
/** A customer who is a person. */
const person: Lists = {
  'mgr/org/org-customer/queryOrgCustomer': customers(1),
  'mgr/org/org-customer/getPersonalCustomer': ({ orgCustomerId = '' }) => ({ orgCustomerId }),
}
/** The one that supplies, sells in chats, and has staff to write to. */
const provider: Lists = {
  'mgr/org/org-service/queryOrgService': { keywords: '陶然' },
  'org/mgr/org-service/getSupplierInfo': ({ orgServiceId = '' }) => ({ orgServiceId }),
}
const card = ({ orgEmployeeNo = '' }: Ids, { orgCode = '' }: Ids) => ({
  myOrgCode: orgCode,
  targetIdentyType: '2',
  targetIdentyCode: orgEmployeeNo,
  orgEmployeeNo,
})

/** Who opens screens, and what these are given. */
interface Opener {
  screens: RegExp
  /** The sample manager has something of everything; somebody else is named. */
  phone?: string
  /** Makes somebody who has what is shown. */
  person?: (page: Page) => Promise<Ids & { phone: string }>
  /** The person acts for their organisation. */
  employed?: boolean
  lists: Lists
  /** Opened before: there begins what the screens go on with. */
  after?: string
  /** The same ids by other names, and what else the screens are told. */
  named?: (ids: Ids, own: Ids) => Ids
}

/** The first that fits counts. */
const openers: Opener[] = [
  {
    screens: /account-cancel-detail/,
    async person(page) {
      const phone = newPhone()
      await call(page, phone, 'validate/getUserAccountCancelPhoneSms', {})
      const code = await aid(page, 'smsCode', { phone, purpose: 'cancel' })
      await call(page, phone, 'validate/checkUserAccountCancelPhoneSms', code)
      await call(page, phone, 'user-account-cancel/applyCancelAccount', {})
      return { phone }
    },
    lists: {},
  },
  {
    screens: /invite-employee/,
    async person(page) {
      const phone = newPhone()
      const { userAccountNo } = await call(page, phone, 'account/getAccountBase', {})
      const { mainManager, orgCode } = await aid(page, 'newOrganisation')
      await call(page, mainManager.phone, 'employee-apply/inviteNewEmployee', { userAccountNo }, orgCode)
      const { messageInfoPage } = await call(page, phone, 'message/getMyMessagePage', start)
      const invitation = messageInfoPage.records[0]!.actionEvent.actionContent
      return { phone, applyId: invitation.split('=')[1]! }
    },
    lists: {},
  },
  {
    screens: /\/org\/apply\//,
    phone: samplePhones.applicant,
    lists: { 'org-apply/getMyOrgApplyList': {} },
  },
  {
    screens: /collecting-code\/handle/,
    phone: samplePhones.banker,
    employed: true,
    lists: { 'mgr/org/open-account-apply/queryApplyList': { state: 0 } },
    named: ({ openAccountApplyId: applyId = '' }) => ({ applyId }),
  },
  {
    screens: /shop-business/,
    phone: samplePhones.person,
    lists: { 'serviceProvider/personalServiceProvider/queryOrgServiceOfAccount': {} },
  },
  {
    screens: /personal\/shoporder\/after-sales/,
    phone: '13800000009',
    lists: { 'shop-order/pagePersonalShopOrder': any, 'shop-order/after-sales/pageMyAfterSalesShop': any },
  },
  {
    screens: /personal\/quick-trade\/after-sales/,
    lists: { 'quick-trade/after-sales/pageAfterSalesQuick': any },
  },
  {
    screens: /quick-purchase\/after-sales/,
    phone: samplePhones.otherManager,
    employed: true,
    lists: { 'mgr/purchase/quick-trade/after-sales/pageAfterSalesQuick': any },
  },
  // What was sent goes to nobody else.
  {
    screens: /personal-update-address/,
    phone: samplePhones.person,
    lists: { 'quick-trade/order/pagePersonalQuickOrder': { ...anyPaid, state: 0 } },
  },
  {
    screens: /org-update-address/,
    phone: samplePhones.otherManager,
    employed: true,
    lists: {
      'mgr/purchase/quick-trade/order/pagePurchaseQuickOrder': { ...anyPaid, state: 0, sellerOrgCode: '' },
    },
  },
  {
    screens: /\/mgr\/(purchase|org\/service-manage\/service-provider-biz)\//,
    employed: true,
    lists: {
      ...provider,
      'mgr/purchase/quick-trade/order/pagePurchaseQuickOrder': { ...anyPaid, sellerOrgCode: '' },
    },
  },
  {
    screens: /quick-trade-settle-detail/,
    employed: true,
    lists: { 'mgr/finance/quick-trade/pageOrgSettleSuccess': { ...start, month: '' } },
  },
  {
    screens: /quick-(goods-buy|cart-buyer)|create-order-success/,
    lists: {
      'quick-trade/order/pagePersonalQuickOrder': anyPaid,
      'serviceProvider/personalServiceProvider/queryOrgServiceOfAccount': { keywords: '陶然' },
    },
    named: ({ orgCode = '', customerManagerCode = '' }) => ({
      orgCode,
      buyerType: '1',
      sellerEmpNo: customerManagerCode,
    }),
  },
  // Each puts an offer together in a cart of their own, for two workers may do so at once.
  ...(
    [
      [/quick-trade\/buy\//, samplePhones.manager],
      [/quick-trade\/sell\//, samplePhones.trader],
    ] as const
  ).map(([screens, phone]) => ({
    screens,
    phone,
    employed: true,
    lists: {
      'mgr/quickTrade/quickGoods/listQuickGoods': { quickGoodsName: '冷泡茶', state: null },
      'mgr/quickTrade/quickCart/saveOrUpdateQuickCartOfSeller': ({ quickGoodsSkuCode = '' }) => ({
        ...shared,
        quickGoodsSkuCode,
        cartNum: 5,
      }),
      'mgr/quickTrade/quickCart/listQuickCart': shared,
      'mgr/quickTrade/quickCart/setPrice': ({ quickCartId = '' }) => ({
        ...shared,
        quickCartId,
        setPrice: '45.9',
      }),
      'mgr/quickTrade/preselection/saveQuickPreselection': {
        ...shared,
        expiryHour: 24,
        postageMoney: '0',
        note: '',
      },
    },
    named: () => ({ createType: '3', buyerType: '' }),
  })),
  {
    screens: /goods_publish\/goods_/,
    employed: true,
    after: '/pages/mgr/shop/goods/goods_publish/goods_publish_index',
    lists: {},
  },
  {
    screens: /relation-address/,
    employed: true,
    lists: {
      ...person,
      'mgr/org/address/org-relation-address/addOrgRelationAddress': ({ userAccountNo: identyCode = '' }) => ({
        identyType: 1,
        identyCode,
        linkerName: '周一鸣',
        mobilePhone: samplePhones.person,
        areaId: '330106008',
        address: '龙井路1号',
      }),
      'mgr/org/address/org-relation-address/getOrgRelationAddressList': ({ userAccountNo = '' }) => ({
        identyType: 1,
        identyCode: userAccountNo,
      }),
    },
    named: ({ userAccountNo = '' }) => ({ identyType: '1', identyCode: userAccountNo }),
  },
  {
    screens: /customer-info\/personal|supply-set/,
    employed: true,
    lists: person,
    named: ({ userAccountNo = '' }) => ({ customerType: '1', customerCode: userAccountNo }),
  },
  {
    screens: /customer-info\/org/,
    employed: true,
    lists: {
      'mgr/org/org-customer/queryOrgCustomer': customers(2),
      'mgr/org/org-customer/getOrgCustomer': ({ orgCustomerId = '' }) => ({ orgCustomerId }),
    },
    named: card,
  },
  { screens: /service-info|supplier-detail/, employed: true, lists: provider, named: card },
  ...(['serviceProvider/personalServiceProviderSort', 'emp/empServiceSort'] as const).map((calls, place) => ({
    screens: place ? /emp-service\/sort/ : /service-provider\/sort/,
    employed: place === 1,
    lists: {
      [`${calls}/listOrgServiceUseSort`]: {},
      [`${calls}/listChildSort`]: ({ orgServiceUseSortId: pId }: Ids) => ({ pId, keyword: '' }),
    },
    named: ({ orgServiceUseSortId = '' }: Ids, { orgCode = '' }: Ids) => ({
      sortId: orgServiceUseSortId,
      orgCode: place ? orgCode : '',
    }),
  })),
  {
    screens: /^\/pages\/mgr\/(?!personal)|chat\/application\/org/,
    employed: true,
    lists: {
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
      'mgr/quick-trade/order/pageQuickOrder': { ...anyPaid, ...anybody },
    },
    named: ({ shopGoodsSortId: pid = '', shopGoodsResourceId: resourceId = '', userAccountNo = '' }) => ({
      targetUserAccountNo: userAccountNo,
      pid,
      sortId: pid,
      resourceId,
    }),
  },
  {
    screens: /^/,
    lists: {
      'activity/plat-activity/listPlatActivity': { myIdentyType: 1 },
      'friends/queryPersonalContacts': {},
      'friends-apply/queryReceiveApply': { identyType: 1 },
      'receiver-address/listReceiverAddress': {},
      'serviceProvider/personalServiceProvider/queryOrgServiceOfAccount': {},
      'shop-order/pagePersonalShopOrder': any,
      'quick-trade/order/pagePersonalQuickOrder': anyPaid,
    },
    named: ({ friendsApplyId: applyId = '' }, { shopCode: activityJoinId = '' }) => ({
      applyId,
      platActivityId: '1',
      activityJoinId,
    }),
  },
]

/** The ids in what the lists answer. */
async function gather(page: Page, phone: string, { lists, employed, named }: Opener) {
  const own = idsIn(await call(page, phone, 'org/query/getUserOrg', {}))
  let ids: Ids = {}
  for (const [path, ask] of Object.entries(lists)) {
    const asked = typeof ask === 'function' ? ask({ ...ids }) : ask
    const answer = await call(page, phone, path as Path, asked as never, employed ? own.orgCode : '')
    ids = { ...ids, ...idsIn(answer) }
  }
  return { ...ids, ...own, orgBizType: '1', categoryId: '1010101', ...named?.(ids, own) }
}

/** Who opens a screen, and with which ids. */
export function openings(page: Page) {
  const prepared = new Map<Opener, ReturnType<typeof prepare>>()
  async function prepare(opener: Opener) {
    const { person, phone: known = samplePhones.manager, after, employed = false } = opener
    const { phone, ...given } = (await person?.(page)) ?? { phone: known }
    return { phone, after, employed, ids: { ...(await gather(page, phone, opener)), ...given } }
  }
  return function openingOf(screen: string) {
    const opener = openers.find(({ screens }) => screens.test(screen))!
    const opening = prepared.get(opener) ?? prepare(opener)
    prepared.set(opener, opening)
    return opening
  }
}
