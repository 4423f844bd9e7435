import type { MenuPage } from '@contract/action'
import type { OrgMenus } from '@contract/organisation'
import { withQuery } from '@rules/addresses'
import { isManager, type Employee } from '../records/organisation/employee'
import { manages } from '../records/organisation/employee-business'
import { settleBankOf } from '../records/organisation/org-bank'
import { business, isOpen, type Organisation } from '../records/organisation/organisation'
import { hasRightIn, mayOpen } from '../records/organisation/permission'
import { badge, grid, menu, page, rows, tab, type Entry } from './entry'

const colour = (iconColor: string, ...entries: (Entry | false)[]) =>
  entries.map((entry) => entry && { ...entry, iconColor })

const staff = (orgBizType: number) =>
  page('员工管理', 'employee', `/pages/mgr/org/biz-employee/biz-employee-list?orgBizType=${orgBizType}`)

/** The panel of an employee: what everybody has, what managers have, and the businesses the person works in. */
function bizMenu(organisation: Readonly<Organisation>, employee: Readonly<Employee>) {
  const manager = isManager(employee)
  const worksIn = (type: number) =>
    isOpen(organisation, type) && (manager || manages(employee, type) || hasRightIn(employee, type))
  const entries = [
    badge(
      tab('联系人', 'contacts', '/pages/mgr/org/emp/emp-contacts/emp-contacts'),
      '_contacts_noRead_employee_count',
    ),
    badge(tab('客户', 'customer', '/pages/mgr/org/emp/emp-customer/emp-customer'), 'myCustomerNumTip'),
    badge(tab('服务商', 'provider', '/pages/mgr/org/emp/emp-service/emp-service'), 'myServiceProviderNumTip'),
    page('我的档案', 'archive', '/pages/mgr/org/emp/emp-archive/emp-archive'),
    page('我的部门', 'team', '/pages/mgr/org/org-team/org-team'),
    page('活动', 'gift', '/pages/open/activity/activity-list'),
    page('组织二维码', 'qr-code', '/pages/open/qrcode/org-qrcode'),
    page('企业联系人', 'customer-service', '/pages/open/org/reception/org-reception'),
    ...colour(
      '#f08a24',
      worksIn(business.shop) &&
        badge(
          page('店铺', 'shop', '/pages/mgr/shop/shop_workbench'),
          'orgShopOrderDeal',
          'orgShopRefundDeal',
        ),
      worksIn(business.quick) &&
        badge(page('商品交易', 'quick-trade', '/pages/mgr/quick-trade/quick-workbench'), 'orgQuickOrderDeal'),
      manager &&
        !isOpen(organisation, business.quick) &&
        page('开通商品交易', 'quick-trade', '/pages/mgr/quick-trade/open-quick/open-step01'),
      worksIn(business.purchase) &&
        badge(
          page('采购', 'purchase-list', '/pages/mgr/purchase/purchase_workbench'),
          'orgPurchaseQuickOrderDeal',
        ),
      worksIn(business.supply) && page('供应', 'supply', '/pages/mgr/supply/supply_workbench'),
    ),
    ...colour(
      '#18a06b',
      manager && page('财务', 'finance', '/pages/mgr/finance/finance_workbench'),
      manager && page('收款码', 'payment-code', '/pages/mgr/org/collecting-code/apply/my-apply-index'),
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

const shopMenuPage = menu(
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
    page('发布商品', 'plus', '/pages/mgr/shop/goods/goods_mgr/goods_list'),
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

const quickMenuPage = menu(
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

const purchaseMenuPage = menu(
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

/** What is supplied is set at each customer, by those who manage them all. */
const supplyMenuPage = (employee: Readonly<Employee>) =>
  menu(
    isManager(employee) && page('客户管理', 'customer', '/pages/mgr/org/customer-manage/customer-manage'),
    staff(business.supply),
  )

/** What buyers have paid waits while there is no account for it. */
function financeMenuPage(organisation: Readonly<Organisation>) {
  const sells = isOpen(organisation, business.shop) || isOpen(organisation, business.quick)
  return menu(
    page('店铺结算', 'receipt', '/pages/mgr/finance/shop/settle/shop-order-settle-list'),
    sells &&
      !settleBankOf(organisation.orgCode) && {
        ...page('结算银行卡', 'bank', '/pages/mgr/org/org-setting/org-auth/bank-auth'),
        menuTip: '未绑定，货款暂不结算',
      },
  )
}

/** What an employee may open of a workbench: who does not run the business needs a right for each page. */
function permitted(entries: MenuPage[], employee: Readonly<Employee>, type: number): MenuPage[] {
  if (isManager(employee) || manages(employee, type)) return entries
  return entries
    .map((entry) =>
      entry.children ? { ...entry, children: permitted(entry.children, employee, type) } : entry,
    )
    .filter(({ children, actionEvent }) =>
      children ? children.length > 0 : mayOpen(employee, type, actionEvent?.actionContent ?? ''),
    )
}

/** All menus of one employee in one organisation. */
export const orgAppMenuPage = (
  organisation: Readonly<Organisation>,
  employee: Readonly<Employee>,
): OrgMenus => ({
  myOrgBizMenuPage: bizMenu(organisation, employee),
  myOrgMgrMenuPage: [],
  shopMenuPage: permitted(shopMenuPage, employee, business.shop),
  supplyMenuPage: permitted(supplyMenuPage(employee), employee, business.supply),
  purchaseMenuPage: permitted(purchaseMenuPage, employee, business.purchase),
  quickMenuPage: permitted(quickMenuPage, employee, business.quick),
  financeMenuPage: financeMenuPage(organisation),
})
