import type { MenuPage } from '@contract/action'
import type { Path } from '@contract/index'
import type { OrgMenus } from '@contract/organisation'
import { withQuery } from '@rules/addresses'
import { isManager, type Employee } from '../records/organisation/employee'
import { settleBankOf } from '../records/organisation/org-bank'
import { business, isOpen, type Organisation } from '../records/organisation/organisation'
import { mayCall } from '../records/organisation/role'
import { badge, grid, menu, page, rows, tab, type Entry } from './entry'

const colour = (iconColor: string, ...entries: (Entry | false)[]) =>
  entries.map((entry) => entry && { ...entry, iconColor })

const staff = (orgBizType: number) =>
  page('员工管理', 'employee', `/pages/mgr/org/biz-employee/biz-employee-list?orgBizType=${orgBizType}`)

/** The workbench of each business that an employee works in; empty where there is nothing for them to do. */
type Workbenches = Pick<OrgMenus, 'shopMenuPage' | 'quickMenuPage' | 'purchaseMenuPage' | 'supplyMenuPage'>

/** The panel of an employee: what everybody has, what managers have, and the businesses the person works in. */
function bizMenu(
  organisation: Readonly<Organisation>,
  employee: Readonly<Employee>,
  { shopMenuPage, quickMenuPage, purchaseMenuPage, supplyMenuPage }: Workbenches,
) {
  const manager = isManager(employee)
  const entries = [
    badge(
      tab('联系人', 'contacts', '/pages/mgr/org/emp/emp-contacts/emp-contacts'),
      '_contacts_noRead_employee_count',
    ),
    badge(tab('客户', 'customer', '/pages/mgr/org/emp/emp-customer/emp-customer'), 'myCustomerNumTip'),
    // Where something sold waits, the first row says so.
    ...colour(
      '#f08a24',
      shopMenuPage.length > 0 &&
        badge(
          page('店铺', 'shop', '/pages/mgr/shop/shop_workbench'),
          'orgShopOrderDeal',
          'orgShopRefundDeal',
        ),
      quickMenuPage.length > 0 &&
        badge(page('商品交易', 'quick-trade', '/pages/mgr/quick-trade/quick-workbench'), 'orgQuickOrderDeal'),
    ),
    badge(tab('服务商', 'provider', '/pages/mgr/org/emp/emp-service/emp-service'), 'myServiceProviderNumTip'),
    page('我的档案', 'archive', '/pages/mgr/org/emp/emp-archive/emp-archive'),
    page('我的部门', 'team', '/pages/mgr/org/org-team/org-team'),
    page('活动', 'gift', '/pages/open/activity/activity-list'),
    page('组织二维码', 'qr-code', '/pages/open/qrcode/org-qrcode'),
    page('企业联系人', 'customer-service', '/pages/open/org/reception/org-reception'),
    ...colour(
      '#f08a24',
      manager &&
        !isOpen(organisation, business.quick) &&
        page('开通商品交易', 'quick-trade', '/pages/mgr/quick-trade/open-quick/open-step01'),
      purchaseMenuPage.length > 0 &&
        badge(
          page('采购', 'purchase-list', '/pages/mgr/purchase/purchase_workbench'),
          'orgPurchaseQuickOrderDeal',
        ),
      supplyMenuPage.length > 0 && page('供应', 'supply', '/pages/mgr/supply/supply_workbench'),
    ),
    ...colour(
      '#18a06b',
      manager && page('财务', 'finance', '/pages/mgr/finance/finance_workbench'),
      manager &&
        !organisation.bank &&
        page('收款码', 'payment-code', '/pages/mgr/org/collecting-code/apply/my-apply-index'),
      manager &&
        organisation.bank &&
        page('开户申请', 'bank', '/pages/mgr/org/collecting-code/handle/apply-list'),
      manager &&
        badge(
          page('组织架构', 'org-structure', '/pages/mgr/org/org-structure/org-structure'),
          'orgEmployeeJoinApply',
        ),
      manager && page('部门管理', 'building', '/pages/mgr/org/org-structure/org-team/org-team'),
      manager && page('客户管理', 'customer', '/pages/mgr/org/customer-manage/customer-manage'),
      manager && page('供应商管理', 'supplier', '/pages/mgr/org/supplier-manage/supplier-manage'),
      manager && page('企业业务', 'briefcase', '/pages/mgr/org/org-business/org-business-list'),
      manager && page('业务缴费', 'wallet', '/pages/mgr/org/org-biz/org-biz-pay/org-biz-list'),
      manager && page('企业设置', 'settings', '/pages/mgr/org/org-setting/org-setting'),
    ),
  ]
  return menu(...entries).filter((entry) => manager || !organisation.hiddenMenus.includes(entry.menuPageId))
}

const publishing = ({ orgCode, shopCode }: Readonly<Organisation>) =>
  page(
    '发布商品',
    'plus',
    withQuery('/pages/mgr/shop/goods/goods_publish/choose_category', { orgCode, shopCode }),
  )

const shopMenu = (organisation: Readonly<Organisation>) =>
  menu(
    grid(
      '订单',
      badge(page('店铺订单', 'order', '/pages/mgr/shop/order/shop-order-list'), 'orgShopOrderDeal'),
      badge(
        page('退款/售后', 'after-sales', '/pages/mgr/shop/order/after-sales/shop-order-after-sales-list'),
        'orgShopRefundDeal',
      ),
    ),
    grid(
      '商品',
      page('商品管理', 'goods', '/pages/mgr/shop/goods/shop-goods-list'),
      page('全部商品', 'list', '/pages/mgr/shop/goods/goods_mgr/goods_list'),
      publishing(organisation),
      page('店铺分类', 'category', '/pages/mgr/shop/shop-manage/shop-sort/shop-sort-one'),
      page('店铺精选', 'star', '/pages/mgr/shop/shop-manage/shop-recommend/shop-recommend'),
      page(
        '店铺推荐',
        'recommend',
        withQuery('/pages/mgr/shop/shop-manage/shop-navi/show-goods', { naviType: 1, naviName: '推荐' }),
      ),
      page('店铺活动', 'gift', '/pages/mgr/shop/shop-manage/shop-navi/activity/shop-activity'),
    ),
    rows(
      '店铺',
      page(
        '店铺客服',
        'customer-service',
        '/pages/mgr/shop/shop-setting/customer-service/customer-service-list',
      ),
      page('店铺员工', 'employee', '/pages/mgr/shop/shop-employee/shop-employee-list'),
      page('店铺设置', 'settings', '/pages/mgr/shop/shop-setting/shop-setting'),
    ),
  )

const quickMenu = menu(
  grid(
    '交易',
    badge(
      page('交易订单', 'order', '/pages/mgr/quick-trade/order/quick-order-list?mainState=1'),
      'orgQuickOrderDeal',
    ),
    page('交易售后', 'after-sales', '/pages/mgr/quick-trade/order/after-sales/quick-order-after-sales-list'),
    page('销售开单', 'make-order', '/pages/mgr/quick-trade/sell/quick-goods-sell?createType=3'),
    page('商品管理', 'goods', '/pages/mgr/quick-trade/manage/goods/quick-goods-list'),
  ),
  rows(
    '管理',
    page(
      '交易客服',
      'customer-service',
      '/pages/mgr/quick-trade/quick-setting/customer-service/customer-service-list',
    ),
    staff(business.quick),
    page('交易设置', 'settings', '/pages/mgr/quick-trade/quick-setting/quick-set'),
  ),
)

const purchaseMenu = menu(
  grid(
    '采购',
    badge(
      page('采购订单', 'order', '/pages/mgr/purchase/quick-purchase/quick-order-org-purchase-list'),
      'orgPurchaseQuickOrderDeal',
    ),
    page(
      '采购售后',
      'after-sales',
      '/pages/mgr/purchase/quick-purchase/after-sales/quick-order-after-sales-org-apply-list',
    ),
    page('找货源', 'search', '/pages/mgr/purchase/search_supply_goods'),
    page('采购单', 'purchase-list', '/pages/open/supply/purchases_cart'),
  ),
  staff(business.purchase),
)

/** What is on sale, also without a shop, is supplied as each customer has it set, by those who manage them all. */
const supplyMenu = (organisation: Readonly<Organisation>) =>
  menu(
    {
      ...page('客户管理', 'customer', '/pages/mgr/org/customer-manage/customer-manage'),
      menuTip: '为客户开通供应',
    },
    page('商品管理', 'goods', '/pages/mgr/shop/goods/shop-goods-list'),
    { ...publishing(organisation), ...(!organisation.shopCode && { menuTip: '只有您供应的客户能看到' }) },
  )

/** What buyers have paid waits while there is no account for it. */
function financeMenuPage(organisation: Readonly<Organisation>) {
  const hasShop = isOpen(organisation, business.shop)
  const sells = hasShop || isOpen(organisation, business.quick)
  return menu(
    hasShop && page('店铺结算', 'receipt', '/pages/mgr/finance/shop/settle/shop-order-settle-list'),
    sells &&
      !settleBankOf(organisation.orgCode) && {
        ...page('结算银行卡', 'bank', '/pages/mgr/org/org-setting/org-auth/bank-auth'),
        menuTip: '未绑定，货款暂不结算',
      },
  )
}

const [shop, quick, bought] = [
  '/pages/mgr/shop',
  '/pages/mgr/quick-trade',
  '/pages/mgr/purchase/quick-purchase',
]

/** What the pages of the workbenches ask the server first: whoever may ask it finds the entry, and nobody else. */
const firstCalls: Record<string, Path> = {
  [`${shop}/order/shop-order-list`]: 'mgr/shop/shop-order/pageShopOrder',
  [`${shop}/order/after-sales/shop-order-after-sales-list`]: 'mgr/shop/after-sales-shop/pageAfterSalesShop',
  [`${shop}/goods/shop-goods-list`]: 'mgr/shop/goods/pageShopGoods',
  [`${shop}/goods/goods_mgr/goods_list`]: 'shop/mgr/shop/goods/queryShopGoodsPage',
  [`${shop}/goods/goods_publish/choose_category`]: 'mgr/org/auth-material/checkOrgAuthCategory',
  [`${shop}/shop-manage/shop-sort/shop-sort-one`]: 'mgr/shop/shopGoodsSort/listShopGoodsSort',
  [`${shop}/shop-manage/shop-recommend/shop-recommend`]: 'mgr/shop/shopGoodsResource/listShopGoodsResource',
  [`${shop}/shop-manage/shop-navi/show-goods`]: 'mgr/shop/shopGoodsNavi/listNaviGoods',
  [`${shop}/shop-manage/shop-navi/activity/shop-activity`]: 'mgr/shop/shopGoodsNavi/listNaviGoods',
  [`${shop}/shop-setting/customer-service/customer-service-list`]:
    'mgr/shop/shop-customer-service/listCustomerService',
  [`${shop}/shop-employee/shop-employee-list`]: 'mgr/shop/shop-employee/getShopEmployeeList',
  [`${shop}/shop-setting/shop-setting`]: 'mgr/shop/getShopInfo',
  [`${quick}/order/quick-order-list`]: 'mgr/quick-trade/order/pageQuickOrder',
  [`${quick}/order/after-sales/quick-order-after-sales-list`]:
    'mgr/quick-trade/after-sales/pageAfterSalesQuick',
  [`${quick}/sell/quick-goods-sell`]: 'mgr/quickTrade/sell/quickGoods/pageQuickGoods',
  [`${quick}/manage/goods/quick-goods-list`]: 'mgr/quickTrade/quickGoods/pageQuickGoods',
  [`${quick}/quick-setting/customer-service/customer-service-list`]:
    'mgr/quickTrade/quick-trade/getQuickCustomerService',
  [`${quick}/quick-setting/quick-set`]: 'mgr/org/org-biz-pay-set/getQuickPaySet',
  [`${bought}/quick-order-org-purchase-list`]: 'mgr/purchase/quick-trade/order/pagePurchaseQuickOrder',
  [`${bought}/after-sales/quick-order-after-sales-org-apply-list`]:
    'mgr/purchase/quick-trade/after-sales/pageAfterSalesQuick',
  '/pages/mgr/purchase/search_supply_goods': 'mgr/org/purchases/goods/searchSupplyGoodsByShopList',
  '/pages/open/supply/purchases_cart': 'purchasesCart/getPurchasesCartCategory',
  '/pages/mgr/org/biz-employee/biz-employee-list': 'mgr/org/org-biz-employee/getOrgBizEmployeeList',
}

/** What an employee may open of a workbench. */
const permitted = (entries: readonly MenuPage[], employee: Readonly<Employee>): MenuPage[] =>
  entries
    .map((entry) => (entry.children ? { ...entry, children: permitted(entry.children, employee) } : entry))
    .filter(({ children, actionEvent }) => {
      if (children) return children.length > 0
      const [route, query] = actionEvent!.actionContent.split('?')
      return mayCall(employee, firstCalls[route!]!, Object.fromEntries(new URLSearchParams(query)))
    })

/** All menus of one employee in one organisation. */
export const orgAppMenuPage = (
  organisation: Readonly<Organisation>,
  employee: Readonly<Employee>,
): OrgMenus => {
  const workbench = (type: number, entries: readonly MenuPage[]) =>
    isOpen(organisation, type) ? permitted(entries, employee) : []
  const workbenches = {
    shopMenuPage: workbench(business.shop, shopMenu(organisation)),
    supplyMenuPage:
      isManager(employee) && isOpen(organisation, business.supply) ? supplyMenu(organisation) : [],
    purchaseMenuPage: workbench(business.purchase, purchaseMenu),
    quickMenuPage: workbench(business.quick, quickMenu),
  }
  return {
    ...workbenches,
    myOrgBizMenuPage: bizMenu(organisation, employee, workbenches),
    myOrgMgrMenuPage: [],
    financeMenuPage: financeMenuPage(organisation),
  }
}
