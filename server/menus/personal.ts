import { ShopOrderState } from '@contract/mall'
import { badge, grid, menu, page, rows, tab } from './entry'

const orders = '/pages/mgr/personal/shoporder/shop-order-personal-list'

/** The panel of the personal identity. */
export const accountAppMenuPage = menu(
  badge(tab('联系人', 'contacts', '/pages/contacts/contacts'), '_contacts_noRead_personal_count'),
  badge(tab('我的订单', 'order', '/pages/mgr/personal/shopping_workbench'), 'userQuickOrderDeal'),
  badge(
    tab('服务商', 'provider', '/pages/mgr/personal/service-provider/service-provider-index'),
    '_service_provider_noRead_personal_count',
  ),
  badge(page('购物车', 'cart', '/pages/mgr/personal/shoppingcart/shoppingcart'), 'userShoppingcartNum'),
  page('逛商城', 'shop', '/pages/open/shop/goods/search/search_goods'),
  page('个人信息', 'user', '/pages/mgr/personal/person-info/person-info'),
  page('企业采购', 'purchase-list', '/pages/mgr/personal/purchases/purchases_index'),
  page('我的业务', 'briefcase', '/pages/mgr/personal/my-business/my-business'),
  page('活动', 'gift', '/pages/open/activity/activity-list'),
  page('下载Vemo', 'download-app', '/pages/mgr/org/org-business/tour/download-vemo'),
  page('开店教程', 'course', '/pages/mgr/org/org-business/tour/open-shop-course'),
  page('企业注册教程', 'book', '/pages/mgr/org/org-business/tour/register-org-course'),
  page('帮助中心', 'help', '/pages/mgr/personal/help/help'),
)

/** The workbench of the person's own orders. */
export const accountOrderMenuPage = menu(
  grid(
    '商城订单',
    page('全部', 'order', orders),
    page('待付款', 'wallet', `${orders}?state=${ShopOrderState.toPay}`),
    page('待发货', 'goods', `${orders}?state=${ShopOrderState.toShip}`),
    page('待收货', 'truck', `${orders}?state=${ShopOrderState.sent}`),
    page(
      '退款/售后',
      'after-sales',
      '/pages/mgr/personal/shoporder/after-sales/shop-order-after-sales-personal-list',
    ),
  ),
  rows(
    '商品交易',
    badge(
      page('交易订单', 'quick-trade', '/pages/mgr/personal/quick-trade/quick-order-personal-list'),
      'userQuickOrderDeal',
    ),
    page(
      '交易售后',
      'after-sales',
      '/pages/mgr/personal/quick-trade/after-sales/quick-order-after-sales-personal-apply-list',
    ),
  ),
  rows(
    '逛商城',
    page('找商品', 'search', '/pages/open/shop/goods/search/search_goods'),
    page('收藏的商品', 'heart', '/pages/mgr/personal/collect/collect-goods-list'),
    page('收藏的店铺', 'shop', '/pages/mgr/personal/collect/collect-shop-list'),
  ),
)
