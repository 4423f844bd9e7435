import type { ManageCalls } from '@contract/quick-trade/manage'
import { withQuery } from '@rules/addresses'
import { company } from '@rules/company'
import { pick } from '@rules/pick'
import type { Handlers } from '../../call'
import { accounts, customerServiceNo } from '../../records/account/account'
import { marketsOf, professionName, professionNames } from '../../records/common/profession'
import { membersOf, workingMember, type Employee } from '../../records/organisation/employee'
import { receivingAccountOf } from '../../records/organisation/org-bank'
import { addBusiness } from '../../records/organisation/org-business'
import { business, changeOrganisation, isOpen, organisations } from '../../records/organisation/organisation'
import {
  changeQuickGoods,
  pageQuickGoods,
  quickGoodsDetail,
  quickGoodsOf,
  saveQuickGoods,
  setQuickState,
} from '../../records/trade/quick/quick-goods'
import {
  changeQuickSetting,
  checkSells,
  quickContactOf,
  quickSettingOf,
} from '../../records/trade/quick/quick-setting'
import { refuse } from '../../refuse'

const staffRow = (employee: Readonly<Employee>) =>
  pick(employee, 'orgEmployeeNo', 'employeeName', 'employeeLogo', 'mainManager', 'subManager')

export const manage: Handlers<ManageCalls> = {
  'mgr/quickTrade/quickGoods/listQuickGoods': ({ employee, ask }) =>
    quickGoodsOf(employee.orgCode, ask.quickGoodsName, ask.state),
  'mgr/quickTrade/quickGoods/pageQuickGoods': ({ employee, ask }) => pageQuickGoods(employee.orgCode, ask),
  'mgr/quickTrade/quickGoods/getQuickGoodsDetail': ({ employee, ask }) =>
    quickGoodsDetail(employee.orgCode, ask.quickGoodsCode),
  'mgr/quickTrade/quickGoods/saveQuickGoods'({ employee, ask }) {
    saveQuickGoods(employee.orgCode, ask)
  },
  'mgr/quickTrade/quickGoods/updateQuickGoods'({ employee, ask }) {
    changeQuickGoods(employee.orgCode, ask)
  },
  'mgr/quickTrade/quickGoods/updateQuickGoodsState'({ employee, ask }) {
    setQuickState(employee.orgCode, ask.quickGoodsCode, ask.state)
  },

  'mgr/quickTrade/quick-trade-apply/applyQuickTrade'({ employee: { orgCode }, ask }) {
    const professionId = ask.professionIds.at(-1) ?? ''
    if (!professionNames(professionId)) throw refuse('请选择行业')
    // A second time would change the branch under what hangs on it.
    if (isOpen(organisations.get(orgCode)!, business.quick)) throw refuse('商品交易已开通')
    addBusiness(orgCode, business.quick)
    changeQuickSetting(orgCode, { professionId })
    changeOrganisation(orgCode, { showQuickPlan: 1 })
    return { linkUrl: withQuery('/pages/mgr/quick-trade/open-quick/open-step02', { orgCode }) }
  },
  'mgr/quickTrade/quick-trade/getQuickTrade'({ employee: { orgCode } }) {
    const { cityAreaId, mergerName, marketName } = organisations.get(orgCode)!
    const { professionId } = quickSettingOf(orgCode)
    return {
      quickTrade: {
        professionId,
        professionName: professionName(professionId),
        areaId: cityAreaId,
        marketName,
        mergerName: mergerName.replaceAll('-', ','),
      },
      customerServiceIm: accounts.get(customerServiceNo)?.imUserId ?? '',
    }
  },
  'mgr/quickTrade/quick-trade/joinPlan'({ employee: { orgCode }, ask }) {
    checkSells(orgCode)
    const { cityAreaId, quickPopularizePlan } = organisations.get(orgCode)!
    if (quickPopularizePlan) throw refuse('已加入行业推广计划')
    if (!cityAreaId) throw refuse('请选择地区')
    const markets = marketsOf(quickSettingOf(orgCode).professionId, cityAreaId)
    const market = markets.find(({ marketId }) => marketId === ask.marketId)
    if (!market) throw refuse('请选择市场')
    changeOrganisation(orgCode, { quickPopularizePlan: 1, ...pick(market, 'marketId', 'marketName') })
  },
  'mgr/quickTrade/quick-trade/getQuickCustomerService': ({ employee }) =>
    staffRow(quickContactOf(employee.orgCode)),
  'mgr/quickTrade/quick-trade/getQuickEmployeeList': ({ employee: { orgCode } }) => ({
    list: membersOf(orgCode)
      .filter(({ state }) => state === 1)
      .map(staffRow),
    customerServiceEmp: staffRow(quickContactOf(orgCode)),
  }),
  'mgr/quickTrade/quick-trade/setQuickCustomerService'({ employee: { orgCode }, ask }) {
    const { orgEmployeeNo } = workingMember(orgCode, ask.orgEmployeeNo)
    changeQuickSetting(orgCode, { serviceEmpNo: orgEmployeeNo })
  },

  'mgr/org/org-biz-pay-set/getQuickPaySet': ({ employee: { orgCode } }) => ({
    ...pick(quickSettingOf(orgCode), 'allowOnlinePay', 'allowOrgPay'),
    desc: `<p>在线支付：货款由平台代收，买家收货后扣除${company.feePercent}%的支付手续费，结算给商家。</p><p>线下支付：买家直接转账到商家的收款账户。</p>`,
  }),
  'mgr/org/org-biz-pay-set/getOrgReceivingBankInfo': ({ employee }) => receivingAccountOf(employee.orgCode),
  'mgr/org/org-biz-pay-set/setOrgQuickOnlinePaySet'({ employee, ask }) {
    changeQuickSetting(employee.orgCode, ask)
  },
  'mgr/org/org-biz-pay-set/setOrgQuickOrgPaySet'({ employee, ask }) {
    changeQuickSetting(employee.orgCode, ask)
  },
}
