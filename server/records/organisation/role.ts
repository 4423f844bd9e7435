import { noRight } from '../../refuse'
import { employees, isManager, type Employee } from './employee'
import { mayIn, type RightsIn } from './employee-business'
import { business } from './organisation'
import { runsTeam, teamIdOf } from './team'

/** What a call may name; nothing of it has been checked. */
interface Asked {
  orgEmployeeNo?: string
  orgTeamId?: string
  orgTeamEmployeeId?: string
  orgBizType?: number | string
  shopCode?: string
}
type Role = (employee: Readonly<Employee>, asked: Asked) => boolean

const teamIn = ({ orgTeamId, orgTeamEmployeeId }: Asked) => orgTeamId ?? teamIdOf(orgTeamEmployeeId ?? '')

const anyEmployee: Role = () => true
const mainManager: Role = (employee) => employee.mainManager === 1
/** The main manager's own data are nobody else's business. */
const managerOfMember: Role = (employee, { orgEmployeeNo = '' }) =>
  mainManager(employee, {}) || (isManager(employee) && employees.get(orgEmployeeNo)?.mainManager !== 1)
const managerOrSelf: Role = (employee, { orgEmployeeNo }) =>
  isManager(employee) || employee.orgEmployeeNo === orgEmployeeNo
const teamManager: Role = (employee, asked) => runsTeam(employee, teamIn(asked))
/** Who runs a business, and those to whom they have given one of these rights in it. */
const managerOf =
  (...rights: RightsIn): Role =>
  (employee) =>
    mayIn(employee, ...rights)
const businessManager: Role = (employee, asked) => managerOf(Number(asked.orgBizType))(employee, asked)
/** Goods of a shop are for its staff; those that are only supplied also for who runs that. */
const goodsManager: Role = (employee, { shopCode }) =>
  mayIn(employee, business.shop, 'goods') || (!shopCode && mayIn(employee, business.supply))

/** Who may make the calls that begin so; the first line that fits counts. */
type Rights = [start: string, role: Role][]

/** Calls that are made for an organisation only. */
const forOrganisations: Rights = [
  ['mgr/org/permission/setOrgSubManager', mainManager],
  ['mgr/org/permission/cancleOrgSubManager', mainManager],
  ['mgr/org/org-employee/updateEmployeeState', mainManager],
  ['mgr/org/org-employee/updateEmployeeInfo', managerOfMember],
  ['mgr/org/org-employee/getEmployeeAuthInfo', managerOfMember],
  ['mgr/org/org-position/updateEmpOrgPos', managerOfMember],
  ['mgr/org/org-position/deleteEmpOrgPos', managerOfMember],
  ['mgr/org/org-team-employee/', teamManager],
  ['mgr/org/org-team/setManager', teamManager],
  ['mgr/org/org-team/cancelManager', teamManager],
  ['mgr/org/org-biz-employee/', businessManager],
  ['mgr/org/permission/getOrgBizEmployeePermissionList', businessManager],
  ['mgr/org/permission/saveOrgBizEmployeePermission', businessManager],
  ['mgr/org/auth-material/', goodsManager],
  ['mgr/org/business/set/', mainManager],
  // Who looks for goods notes them down, and who has the list looks for what belongs there.
  ['mgr/org/purchases/', managerOf(business.purchase, 'sourcing', 'cart')],
  ['mgr/org/org-customer/queryOrgCustomer', managerOf(business.supply)],
  ['mgr/org/org-customer-category/', managerOf(business.supply)],
  ['mgr/shop/goods/', goodsManager],
  ['mgr/shop/open/', goodsManager],
  ['shop/mgr/', goodsManager],
  ['mgr/shop/shopGoodsSort/', managerOf(business.shop, 'categories')],
  ['mgr/shop/shopGoodsResource/', managerOf(business.shop, 'featured')],
  ['mgr/shop/shopGoodsNavi/', managerOf(business.shop, 'promotions')],
  ['mgr/shop/shop-make-', managerOf(business.shop, 'madeOrders')],
  // Who answers requests or makes orders reads the orders, and who has the orders reads the requests.
  ['mgr/shop/shop-order/getShopOrder', managerOf(business.shop, 'orders', 'refunds', 'madeOrders')],
  ['mgr/shop/shop-order/pageShopOrder', managerOf(business.shop, 'orders', 'madeOrders')],
  ['mgr/shop/shop-order/', managerOf(business.shop, 'orders')],
  ['mgr/shop/after-sales-shop/pageAfterSalesShop', managerOf(business.shop, 'orders', 'refunds')],
  ['mgr/shop/after-sales-shop/getAfterSalesShop', managerOf(business.shop, 'orders', 'refunds')],
  ['mgr/shop/after-sales-shop/', managerOf(business.shop, 'refunds')],
  ['mgr/shop/', managerOf(business.shop)],
  ['shopweb/org/category/', managerOf(business.shop)],
  ['mgr/org/category/', managerOf(business.shop)],
  ['mgr/quick-trade/order/getQuickOrder', managerOf(business.quick, 'orders', 'refunds')],
  ['mgr/quick-trade/order/', managerOf(business.quick, 'orders')],
  ['mgr/quick-trade/after-sales/getAfterSalesQuick', managerOf(business.quick, 'orders', 'refunds')],
  ['mgr/quick-trade/after-sales/', managerOf(business.quick, 'refunds')],
  ['quickTrade/quickOrder/pageSellerQuickOrder', managerOf(business.quick, 'orders')],
  ['mgr/quickTrade/quick-trade-apply/', isManager],
  ['mgr/quickTrade/sell/', managerOf(business.quick, 'offers')],
  ['mgr/quickTrade/quickCart/', managerOf(business.quick, 'offers')],
  ['mgr/quickTrade/preselection/', managerOf(business.quick, 'offers')],
  ['mgr/quickTrade/quickGoods/', managerOf(business.quick, 'goods')],
  ['mgr/quickTrade/', managerOf(business.quick)],
  ['mgr/org/org-biz-pay-set/', managerOf(business.quick)],
  ['mgr/purchase/quick-trade/after-sales/', managerOf(business.purchase, 'orders', 'refunds')],
  ['mgr/purchase/quick-trade/order/get', managerOf(business.purchase, 'orders', 'refunds')],
  ['mgr/purchase/quick-trade/', managerOf(business.purchase, 'orders')],
  // Where a buyer pays to, and where staff send what they have ordered for a customer.
  ['mgr/public/info/', managerOf(business.quick, 'orders')],
  ['mgr/org/address/org-relation-address/', managerOf(business.shop, 'madeOrders')],
  ['mgr/', isManager],
  ['org/mgr/', isManager],
  ['employee-apply/inviteNewEmployee', isManager],
  ['emp/info/getBaseOrgEmployee', managerOrSelf],
  // All who have to do with buyers.
  ['emp/shop/', managerOf(business.shop, 'orders', 'refunds', 'madeOrders', 'service')],
  ['emp/', anyEmployee],
  ['friends/queryEmpContacts', anyEmployee],
]

/** Calls that people also make for themselves, who need no right to them. */
const forBoth: Rights = [
  ['quickTrade/quickOrder/getQuickOrderLink', anyEmployee],
  ['quickTrade/quickOrder/', managerOf(business.purchase, 'orders')],
  ['quickTrade/quickGoods/', managerOf(business.purchase, 'orders')],
  ['quickTrade/quickCart/', managerOf(business.purchase, 'orders')],
  ['quickTrade/preselection/createQuickOrderOfBuyer', managerOf(business.purchase, 'orders')],
  ['quickTrade/preselection/', anyEmployee],
  ['activity/', anyEmployee],
  // The calls themselves refuse who is no manager, with words of their own.
  ['bank/open-account-apply/', anyEmployee],
  ['chat/chat-config/', anyEmployee],
  ['complaint/saveComplaint', anyEmployee],
  ['contacts-group/', anyEmployee],
  ['customer-service/', anyEmployee],
  ['friends-apply/', anyEmployee],
  ['friends/addOrgServiceEmpApply', anyEmployee],
  ['org/getOrgInfo', anyEmployee],
  ['org/getOrgReception', anyEmployee],
  ['purchasesCart/', managerOf(business.purchase, 'sourcing', 'cart')],
  ['shop/search/getShopOrderLink', anyEmployee],
  ['supply/', anyEmployee],
  ['user-info/', anyEmployee],
]

const roleFor = (rights: Rights, path: string) => rights.find(([start]) => path.startsWith(start))?.[1]

/**
 * Whether somebody may make a call: a person for themselves, or an employee for the organisation, who needs a line here. The
 * buttons that lead to a call ask this, too.
 */
export function mayCall(employee: Readonly<Employee> | undefined, path: string, asked: Asked = {}) {
  const role = roleFor(forOrganisations, path)
  if (!employee) return !role
  return (role ?? roleFor(forBoth, path))?.(employee, asked) ?? false
}

/** Refuses who may not make a call. */
export function checkCall(...call: Parameters<typeof mayCall>) {
  if (!mayCall(...call)) throw noRight()
}
