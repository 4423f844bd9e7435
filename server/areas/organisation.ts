import { offeredCalls, type OrganisationCalls, type OrgDetail, type UserOrg } from '@contract/organisation'
import { idsIn } from '@rules/lists'
import { pick } from '@rules/pick'
import type { Handlers } from '../call'
import { keepPicture } from '../files'
import { orgAppMenuPage } from '../menus/organisation'
import { newestPage } from '../page'
import { accounts } from '../records/account/account'
import { issueCertifyId, useCertifyId } from '../records/account/face-verify'
import { realAuths } from '../records/account/real-auth'
import {
  applyForCode,
  bankManager,
  codeApplies,
  codeApplyAt,
  codeApplyOf,
  codeApplyShown,
  handleCodeApply,
} from '../records/applying/code-apply'
import {
  apply,
  applyAgain,
  cancelApply,
  checkRoom,
  legalPersonOf,
  orgApplies,
  orgAppliesOf,
  orgApplyOf,
} from '../records/applying/org-apply'
import { placed } from '../records/common/address'
import { marketsOf, professions, searchedProfessions } from '../records/common/profession'
import { protocols } from '../records/common/protocol'
import { asEmployee } from '../records/identity/identity'
import { businessAuths, readLicense } from '../records/organisation/business-auth'
import { employeesOf, type Employee } from '../records/organisation/employee'
import {
  addOrgAddress,
  addRelationAddress,
  changeAddress,
  markOrgAddress,
  markRelationAddress,
  orgAddresses,
  ownAddress,
  relationAddresses,
  removeAddress,
} from '../records/organisation/org-address'
import { banksOf, bindSettleBank, settleBankOf } from '../records/organisation/org-bank'
import { addBusiness, offeredBusinesses, openBusinessesOf } from '../records/organisation/org-business'
import { business, changeOrganisation, isOpen, organisations } from '../records/organisation/organisation'
import { mayCall } from '../records/organisation/role'
import { orgCounts } from '../records/relation/counters'
import { isOnItsWay } from '../records/trade/money/payment'
import { payResult, startPayment } from '../records/trade/money/payment-changes'
import { shops } from '../records/trade/shop'
import { applyForShop, feeInfoOf } from '../records/trade/mall/shop-fee'
import { refuse } from '../refuse'
import { checkedText } from '../texts'

const badgeCounters = [
  '_chat_noRead_count',
  '_message_noRead_count',
  '_contacts_noRead_employee_count',
  'orgQuickOrderDeal',
  'orgQuickRefundDeal',
  'orgShopOrderDeal',
  'orgShopRefundDeal',
  'orgPurchaseQuickOrderDeal',
  'orgEmployeeJoinApply',
  'myCustomerNumTip',
  'myServiceProviderNumTip',
].join()

function userOrg(employee: Readonly<Employee>): UserOrg {
  const organisation = organisations.get(employee.orgCode)!
  return {
    ...organisation,
    ...employee,
    orgBusinessCountList: orgCounts(employee),
    accountNoReadSignName: badgeCounters,
    orgAppMenuPage: orgAppMenuPage(organisation, employee),
    quickOpen: isOpen(organisation, business.quick) ? 1 : 0,
    mayCall: offeredCalls.filter((path) => mayCall(employee, path)),
  }
}

function orgDetail(orgCode: string): OrgDetail {
  const organisation = organisations.get(orgCode)!
  return {
    ...pick(organisation, 'orgLogo', 'orgName', 'orgShortName', 'orgDesc', 'professionDesc'),
    ...pick(organisation, 'professionName', 'personnelValue', 'mergerName'),
    businessAuth: businessAuths.get(orgCode) ? 1 : 0,
    bankAuth: settleBankOf(orgCode) ? 1 : 0,
  }
}

/** A description that a manager has typed. */
const described = (text: string) => checkedText(text, '内容', 400)

export const organisation: Handlers<OrganisationCalls> = {
  'org/query/getUserOrg': ({ caller }) => employeesOf(caller.userAccountNo).map(userOrg),

  'org-apply/getMyOrgApplyList': ({ caller }) => orgAppliesOf(caller.userAccountNo),

  'org-apply/getOrgApplyDetail'({ ask, caller }) {
    const { userAccountNo, certifyId, reviewAt, faulty, ...detail } = orgApplyOf(
      caller.userAccountNo,
      ask.orgApplyNo,
    )
    return detail
  },

  'org-apply/getLegalPersonRealAuth': ({ caller }) => legalPersonOf(caller.userAccountNo),
  'org-apply/orgLicenseOcr': ({ files }) => readLicense(files),

  'org-apply/getOrgApplyFaceVerifyId'({ caller: { userAccountNo } }) {
    checkRoom(userAccountNo)
    return { certifyId: issueCertifyId(userAccountNo, legalPersonOf(userAccountNo)) }
  },

  'org-apply/applyOrgAuth'({ ask: { orgApplyNo, certifyId = '', ...form }, files, caller }) {
    const { userAccountNo } = caller
    if (orgApplyNo) return { orgApplyNo: applyAgain(userAccountNo, orgApplyNo, form, files).orgApplyNo }
    // A face check holds once; after a reload the phone sends the same one as a new call.
    const sent = certifyId && orgApplies.find({ userAccountNo, certifyId })
    if (sent) return { orgApplyNo: sent.orgApplyNo }
    useCertifyId(userAccountNo, certifyId, legalPersonOf(userAccountNo))
    return { orgApplyNo: apply(userAccountNo, form, certifyId, files).orgApplyNo }
  },

  'org-apply/cancleOrgApply'({ ask, caller }) {
    cancelApply(caller.userAccountNo, ask.orgApplyNo)
  },

  'profession/getProfessionList': () => professions,
  'profession/getQuickTradeProfessionList': () => searchedProfessions,
  'market/getMarketList': ({ ask }) => marketsOf(ask.professionId, ask.areaId),

  'mgr/org/getMyOrgDetail': ({ employee }) => orgDetail(employee.orgCode),

  'mgr/org/updateOrgLogo'({ files, employee: { orgCode } }) {
    const before = organisations.get(orgCode)!.orgLogo
    const inShop = shops.find({ orgCode })?.shopLogo === before
    const orgLogo = keepPicture(files, 'file', inShop ? '' : before)
    changeOrganisation(orgCode, { orgLogo })
  },

  'mgr/org/updateOrgDesc'({ ask, employee }) {
    changeOrganisation(employee.orgCode, { orgDesc: described(ask.orgDesc) })
  },

  'mgr/org/updateProfessionDesc'({ ask, employee }) {
    changeOrganisation(employee.orgCode, { professionDesc: described(ask.professionDesc) })
  },

  'mgr/org/getBusinessAuth'({ employee }) {
    const auth = businessAuths.get(employee.orgCode)
    if (!auth) throw refuse('还没有工商认证信息')
    return {
      ...pick(auth, 'orgName', 'orgLicenseCode', 'legalPersonName', 'createTime'),
      legalPersonCardNo: auth.legalPersonCardNo.replace(/^(.{6}).*(.{4})$/, '$1********$2'),
    }
  },

  'mgr/org/bank/getOrgBankSettle'({ employee }) {
    const bank = settleBankOf(employee.orgCode)
    if (!bank) throw refuse('未绑定结算银行卡', -3)
    return bank
  },

  'mgr/org/bank/orgBindSettleBank'({ ask, employee }) {
    bindSettleBank(employee.orgCode, ask)
  },

  'mgr/public/info/getOrgBankReceiveList': ({ employee }) => banksOf(employee.orgCode),

  'mgr/org/business/getOrgBusinessList': ({ employee }) => offeredBusinesses(employee.orgCode),
  'mgr/org/org-biz/getOrgBizOpenList': ({ employee }) => openBusinessesOf(employee.orgCode),

  'mgr/org/business/apply/openStockBusiness'({ employee }) {
    addBusiness(employee.orgCode, business.stock)
  },

  'mgr/org/business/apply/openSupplyBusiness'({ employee }) {
    addBusiness(employee.orgCode, business.supply)
  },

  'mgr/org/business/shop-apply/applyShop'({ ask, employee }) {
    const fees = applyForShop(employee.orgCode, ask)
    return { orgPayOrderCodes: fees.map(({ orgPayOrderCode }) => orgPayOrderCode).join() }
  },
  'mgr/org/business/shop-apply/getOrgPayOrderPayInfo'({ ask, employee: { orgCode } }) {
    const codes = idsIn(ask.orgPayOrderCodes)
    return { ...feeInfoOf(orgCode, codes), onItsWay: isOnItsWay(orgCode, codes) }
  },
  'mgr/org/business/shop-apply/getOrgPayOrderPaySign': ({ ask, employee }) =>
    startPayment('shopFee', asEmployee(employee), idsIn(ask.orgPayOrderCodes), ask.payChannelId),
  'mgr/org/business/shop-apply/getPayTempData': ({ ask, employee }) => payResult(employee.orgCode, ask),

  'app/getShopOpenPrtocol': () => ({ protocol: protocols.shop }),
  'app/getStockOpenPrtocol': () => ({ protocol: protocols.stock }),
  'app/getSupplyOpenpPrtocol': () => ({ protocol: protocols.supply }),

  'mgr/org/address/org-address/getOrgAddressList': ({ employee: { orgCode } }) =>
    orgAddresses.filter({ orgCode }).map(placed),

  'mgr/org/address/org-address/getOrgAddressDetail': ({ ask, employee }) =>
    placed(ownAddress(orgAddresses, employee.orgCode, ask.orgAddressId)),

  'mgr/org/address/org-address/addOrgAddress'({ ask, employee }) {
    addOrgAddress(employee.orgCode, ask)
  },

  'mgr/org/address/org-address/updateOrgAddress'({ ask, employee }) {
    changeAddress(orgAddresses, employee.orgCode, ask.orgAddressId, ask)
  },

  'mgr/org/address/org-address/deleteorgAddress'({ ask, employee }) {
    removeAddress(orgAddresses, employee.orgCode, ask.orgAddressId)
  },

  'mgr/org/address/org-address/setDefaultSendAddress'({ ask, employee }) {
    markOrgAddress(employee.orgCode, ask.orgAddressId, 'defaultSend')
  },

  'mgr/org/address/org-address/setDefaultRefundAddress'({ ask, employee }) {
    markOrgAddress(employee.orgCode, ask.orgAddressId, 'defaultRefund')
  },

  'mgr/org/address/org-relation-address/getOrgRelationAddressList': ({
    ask: { identyType, identyCode },
    employee: { orgCode },
  }) => relationAddresses.filter({ orgCode, identyType, identyCode }).map(placed),

  'mgr/org/address/org-relation-address/getOrgRelationAddressDetail': ({ ask, employee }) =>
    placed(ownAddress(relationAddresses, employee.orgCode, ask.orgRelationAddressId)),

  'mgr/org/address/org-relation-address/getOrgRelationAddressUserDefault'({ ask, employee: { orgCode } }) {
    const { userAccountNo: identyCode, orgRelationAddressId } = ask
    const kept = relationAddresses.filter({ orgCode, identyType: 1, identyCode })
    const found = orgRelationAddressId
      ? kept.find((address) => address.orgRelationAddressId === orgRelationAddressId)
      : (kept.find(({ defaultAddress }) => defaultAddress === 1) ?? kept.at(-1))
    return found ? placed(found) : null
  },

  'mgr/org/address/org-relation-address/addOrgRelationAddress'({ ask, employee }) {
    addRelationAddress(employee.orgCode, ask)
  },

  'mgr/org/address/org-relation-address/updateOrgRelationAddress'({ ask, employee }) {
    changeAddress(relationAddresses, employee.orgCode, ask.orgRelationAddressId, ask)
  },

  'mgr/org/address/org-relation-address/deleteorgRelationAddress'({ ask, employee }) {
    removeAddress(relationAddresses, employee.orgCode, ask.orgRelationAddressId)
  },

  'mgr/org/address/org-relation-address/setDefaultAdress'({ ask, employee }) {
    markRelationAddress(employee.orgCode, ask.orgRelationAddressId)
  },

  'bank/open-account-apply/getOpenAccountBaseInfo': ({ caller, identity: { orgCode } }) => ({
    trueName: realAuths.get(caller.userAccountNo)?.truename ?? '',
    mobilePhone: caller.phone,
    address: organisations.get(orgCode)?.orgAddress ?? '',
  }),

  'bank/open-account-apply/addOpenAccountApply'({ ask, identity }) {
    applyForCode(identity, ask)
  },

  'bank/open-account-apply/updateOpenAccountApply'({ ask, identity }) {
    applyForCode(identity, ask, ask.applyId)
  },

  'bank/open-account-apply/getApplyDetail'({ identity }) {
    const { imUserId, employeeLogo, mobilePhone, userAccountNo } = bankManager()
    const apply = codeApplyOf(identity)
    return {
      applyDetail: apply ? codeApplyShown(apply) : null,
      serviceManager: { imUserId, employeeLogo },
      // Some work with the number that they sign in with, which is nobody else's business.
      customerServiceTel: accounts.get(userAccountNo)!.phone === mobilePhone ? '' : mobilePhone,
    }
  },

  'mgr/org/open-account-apply/queryApplyList'({ ask, employee: { orgCode: bankCode } }) {
    const { records, ...page } = newestPage(codeApplies, { bankCode, state: ask.state }, ask)
    return {
      unDealCnt: codeApplies.count({ bankCode, state: 0 }),
      list: records.map(codeApplyShown),
      ...page,
    }
  },

  'mgr/org/open-account-apply/getApplyDetailById': ({ ask, employee }) =>
    codeApplyShown(codeApplyAt(employee.orgCode, ask.applyId)),

  'mgr/org/open-account-apply/agree'({ ask, employee }) {
    handleCodeApply(employee.orgCode, ask, 1)
  },

  'mgr/org/open-account-apply/refuse'({ ask, employee }) {
    handleCodeApply(employee.orgCode, ask, 2, ask.handleNote)
  },
}
