import type { Path } from '@contract/index'
import type { OrgMenus } from '@contract/organisation'
import { withQuery } from '@rules/addresses'
import { isManager, type Employee } from '../records/organisation/employee'
import { mayIn } from '../records/organisation/employee-business'
import { settleBankOf } from '../records/organisation/org-bank'
import { business, isOpen, type Organisation } from '../records/organisation/organisation'
import { mayCall } from '../records/organisation/role'
import { badge, grid, menu, page, rows, tab, tip, type Entry } from './entry'

const colour = (iconColor: string, ...entries: (Entry | false)[]) =>
  entries.map((entry) => entry && { ...entry, iconColor })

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
        badge(
          page('商品交易', 'quick-trade', '/pages/mgr/quick-trade/quick-workbench'),
          'orgQuickOrderDeal',
          'orgQuickRefundDeal',
        ),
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

/**
 * Makes the entries of a workbench. Each names what its page asks the server first: whoever may ask it finds the entry, and
 * nobody else. They ask for the goods of a shop, or without one for those that are only supplied.
 */
const entriesFor =
  (employee: Readonly<Employee>, shopCode: string) =>
  (call: Path, title: string, icon: string, route: string, asked?: { orgBizType: number }) =>
    mayCall(employee, call, { shopCode, ...asked }) && page(title, icon, route)
type Work = ReturnType<typeof entriesFor>

const staff = (work: Work, orgBizType: number) =>
  work(
    'mgr/org/org-biz-employee/getOrgBizEmployeeList',
    '员工管理',
    'employee',
    `/pages/mgr/org/biz-employee/biz-employee-list?orgBizType=${orgBizType}`,
    { orgBizType },
  )

const publishing = (work: Work, { orgCode, shopCode }: Readonly<Organisation>) =>
  work(
    'mgr/org/auth-material/checkOrgAuthCategory',
    '发布商品',
    'plus',
    withQuery('/pages/mgr/shop/goods/goods_publish/choose_category', { orgCode, shopCode }),
  )

const shopMenu = (work: Work, organisation: Readonly<Organisation>) =>
  menu(
    grid(
      '订单',
      badge(
        work(
          'mgr/shop/shop-order/pageShopOrder',
          '店铺订单',
          'order',
          '/pages/mgr/shop/order/shop-order-list',
        ),
        'orgShopOrderDeal',
      ),
      badge(
        work(
          'mgr/shop/after-sales-shop/pageAfterSalesShop',
          '退款/售后',
          'after-sales',
          '/pages/mgr/shop/order/after-sales/shop-order-after-sales-list',
        ),
        'orgShopRefundDeal',
      ),
    ),
    grid(
      '商品',
      work('mgr/shop/goods/pageShopGoods', '商品管理', 'goods', '/pages/mgr/shop/goods/shop-goods-list'),
      work(
        'shop/mgr/shop/goods/queryShopGoodsPage',
        '全部商品',
        'list',
        '/pages/mgr/shop/goods/goods_mgr/goods_list',
      ),
      publishing(work, organisation),
      work(
        'mgr/shop/shopGoodsSort/listShopGoodsSort',
        '店铺分类',
        'category',
        '/pages/mgr/shop/shop-manage/shop-sort/shop-sort-one',
      ),
      work(
        'mgr/shop/shopGoodsResource/listShopGoodsResource',
        '店铺精选',
        'star',
        '/pages/mgr/shop/shop-manage/shop-recommend/shop-recommend',
      ),
      work(
        'mgr/shop/shopGoodsNavi/listNaviGoods',
        '店铺推荐',
        'recommend',
        withQuery('/pages/mgr/shop/shop-manage/shop-navi/show-goods', { naviType: 1, naviName: '推荐' }),
      ),
      work(
        'mgr/shop/shopGoodsNavi/listNaviGoods',
        '店铺活动',
        'gift',
        '/pages/mgr/shop/shop-manage/shop-navi/activity/shop-activity',
      ),
    ),
    rows(
      '店铺',
      work(
        'mgr/shop/shop-customer-service/listCustomerService',
        '店铺客服',
        'customer-service',
        '/pages/mgr/shop/shop-setting/customer-service/customer-service-list',
      ),
      work(
        'mgr/shop/shop-employee/getShopEmployeeList',
        '店铺员工',
        'employee',
        '/pages/mgr/shop/shop-employee/shop-employee-list',
      ),
      work('mgr/shop/getShopInfo', '店铺设置', 'settings', '/pages/mgr/shop/shop-setting/shop-setting'),
    ),
  )

const quickMenu = (work: Work) =>
  menu(
    grid(
      '交易',
      badge(
        work(
          'mgr/quick-trade/order/pageQuickOrder',
          '交易订单',
          'order',
          '/pages/mgr/quick-trade/order/quick-order-list?mainState=1',
        ),
        'orgQuickOrderDeal',
      ),
      badge(
        work(
          'mgr/quick-trade/after-sales/pageAfterSalesQuick',
          '交易售后',
          'after-sales',
          '/pages/mgr/quick-trade/order/after-sales/quick-order-after-sales-list',
        ),
        'orgQuickRefundDeal',
      ),
      work(
        'mgr/quickTrade/sell/quickGoods/pageQuickGoods',
        '销售开单',
        'make-order',
        '/pages/mgr/quick-trade/sell/quick-goods-sell?createType=3',
      ),
      work(
        'mgr/quickTrade/quickGoods/pageQuickGoods',
        '商品管理',
        'goods',
        '/pages/mgr/quick-trade/manage/goods/quick-goods-list',
      ),
    ),
    rows(
      '管理',
      work(
        'mgr/quickTrade/quick-trade/getQuickCustomerService',
        '交易客服',
        'customer-service',
        '/pages/mgr/quick-trade/quick-setting/customer-service/customer-service-list',
      ),
      staff(work, business.quick),
      work(
        'mgr/org/org-biz-pay-set/getQuickPaySet',
        '交易设置',
        'settings',
        '/pages/mgr/quick-trade/quick-setting/quick-set',
      ),
    ),
  )

const purchaseMenu = (work: Work) =>
  menu(
    grid(
      '采购',
      badge(
        work(
          'mgr/purchase/quick-trade/order/pagePurchaseQuickOrder',
          '采购订单',
          'order',
          '/pages/mgr/purchase/quick-purchase/quick-order-org-purchase-list',
        ),
        'orgPurchaseQuickOrderDeal',
      ),
      work(
        'mgr/purchase/quick-trade/after-sales/pageAfterSalesQuick',
        '采购售后',
        'after-sales',
        '/pages/mgr/purchase/quick-purchase/after-sales/quick-order-after-sales-org-apply-list',
      ),
      work(
        'mgr/org/purchases/goods/searchSupplyGoodsByShopList',
        '找货源',
        'search',
        '/pages/mgr/purchase/search_supply_goods',
      ),
      work(
        'purchasesCart/getPurchasesCartCategory',
        '采购单',
        'purchase-list',
        '/pages/open/supply/purchases_cart',
      ),
    ),
    staff(work, business.purchase),
  )

/** What is on sale, also without a shop, is supplied as each customer has it set. */
const supplyMenu = (work: Work, organisation: Readonly<Organisation>) =>
  menu(
    tip(
      work(
        'mgr/org/org-customer/listOrgCustomer',
        '客户管理',
        'customer',
        '/pages/mgr/org/customer-manage/customer-manage',
      ) ||
        work(
          'mgr/org/org-customer/queryOrgCustomer',
          '客户管理',
          'customer',
          '/pages/mgr/org/customer-manage/customer-list/customer-list',
        ),
      '为客户开通供应',
    ),
    work('mgr/shop/goods/pageShopGoods', '商品管理', 'goods', '/pages/mgr/shop/goods/shop-goods-list'),
    tip(publishing(work, organisation), organisation.shopCode ? '' : '只有您供应的客户能看到'),
    staff(work, business.supply),
  )

/** What buyers have paid waits while there is no account for it. */
function financeMenuPage(organisation: Readonly<Organisation>) {
  const hasShop = isOpen(organisation, business.shop)
  const sells = hasShop || isOpen(organisation, business.quick)
  return menu(
    hasShop && page('店铺结算', 'receipt', '/pages/mgr/finance/shop/settle/shop-order-settle-list'),
    sells &&
      !settleBankOf(organisation.orgCode) &&
      tip(
        page('结算银行卡', 'bank', '/pages/mgr/org/org-setting/org-auth/bank-auth'),
        '未绑定，货款暂不结算',
      ),
  )
}

/** All menus of one employee in one organisation. */
export const orgAppMenuPage = (
  organisation: Readonly<Organisation>,
  employee: Readonly<Employee>,
): OrgMenus => {
  const workbench = (type: number, entries: typeof shopMenu, shopCode = organisation.shopCode) =>
    isOpen(organisation, type) ? entries(entriesFor(employee, shopCode), { ...organisation, shopCode }) : []
  // Who has no right to the goods of the shop publishes for customers alone.
  const publishesAt = mayIn(employee, business.shop, 'goods') ? organisation.shopCode : ''
  const workbenches = {
    shopMenuPage: workbench(business.shop, shopMenu),
    // Goods stand in the shop as well: who has only a right to them finds them there.
    supplyMenuPage: mayIn(employee, business.supply)
      ? workbench(business.supply, supplyMenu, publishesAt)
      : [],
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
