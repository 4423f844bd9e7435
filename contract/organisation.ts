import type { IdentityType } from './account'
import type { ActionEvent, BusinessCount, MenuPage } from './action'
import type { AsSeen, Flag, Nothing, PageAsk, PageData, Seen } from './calls'
import type { Path } from './index'
import type { PayInfo, PayResult, PaySign } from './pay'
import type { UserRealAuth } from './personal'

/** What an organisation is shown as. */
export interface OrganisationRecord {
  orgCode: string
  orgName: string
  orgShortName: string
  orgLogo: string
  /** 100 a company, 200 an individual business. */
  orgTypeId: string
  shopCode: string
  showActivity: Flag
  activityImgUrl: string
  /** A length as styles have it. */
  activityImgHeight: string
  activityLinkUrl: string
  showQuickPlan: Flag
  /** 1 once the organisation has joined the promotion plan. */
  quickPopularizePlan: Flag
}

/** A person as a member of an organisation: an employee identity. */
export interface EmployeeRecord {
  /** The code of the employee identity. */
  orgEmployeeNo: string
  orgCode: string
  employeeName: string
  employeeLogo: string
  jobName: string
  /** 1 when outsiders see the outside name and job title. */
  outsideState: Flag
  outsideEmployeeName: string
  outsideJobName: string
  imUserId: string
  mainManager: Flag
  subManager: Flag
  shopManager: Flag
  supplyManager: Flag
  purchaseManager: Flag
  stockManager: Flag
  quickManager: Flag
  permissionIdList: string[]
}

/** Pages offer what leads to these calls only to who may make them. What menus and records offer, the server has checked. */
export const offeredCalls = [
  'emp/shop/goods/pageShopGoods',
  'mgr/shop/shop-make-cart/saveShopMakeCart',
  'mgr/shop/shopGoodsSort/addGoodsSort',
  'purchasesCart/savePurchasesCart',
  'quickTrade/quickCart/createOrderOfBuyer',
] as const satisfies readonly Path[]
export type OfferedCall = (typeof offeredCalls)[number]

/** One organisation in which the signed-in person is an employee. */
export interface UserOrg extends OrganisationRecord, EmployeeRecord {
  mayCall: OfferedCall[]
  orgBusinessCountList: BusinessCount[]
  accountNoReadSignName: string
  orgAppMenuPage: OrgMenus
  quickOpen: Flag
}

export interface OrgMenus {
  myOrgBizMenuPage: MenuPage[]
  myOrgMgrMenuPage: MenuPage[]
  shopMenuPage: MenuPage[]
  supplyMenuPage: MenuPage[]
  purchaseMenuPage: MenuPage[]
  quickMenuPage: MenuPage[]
  financeMenuPage: MenuPage[]
}

/** An application to have an organisation certified. `state` 0 is under review, -1 returned, 1 accepted. */
export interface OrgApply {
  orgApplyNo: string
  orgName: string
  state: number
  stateDesc: string
}

/** What the applicant fills in. */
export interface OrgApplyForm {
  /** 100 a company, 200 an individual business. */
  orgTypeId: string
  orgName: string
  orgLicenseCode: string
  orgShortName: string
  /** The last level of the tree. */
  professionId: string
  /** The district. */
  orgAreaId: string
  orgAddress: string
  /** Its size, from "1" to "6". */
  personnelNum: string
  legalPersonName: string
  legalPersonCardNo: string
  /** 1 when there is an account at the partner bank already. */
  settleBankInfoType?: 1 | 2
  openBankName: string
  subbranchName: string
  bankAccountName: string
  bankAccountNo: string
  /** Empty for a market that the applicant has typed. */
  marketId?: string
  marketName?: string
}

export interface OrgApplyDetail extends OrgApply, Required<OrgApplyForm> {
  orgTypeName: string
  professionName: string
  orgAreaCityId: string
  areaName: string
  personnelName: string
  licenseUrl: string
  legalPersonFrontUrl: string
  legalPersonBackUrl: string
  /** Why it was returned. */
  refuseReason: string
}

export interface LicenseOcrResult {
  orgName: string
  orgLicenseCode: string
  orgAddress: string
}

export interface Profession {
  professionId: string
  professionName: string
  child?: Profession[]
}

export interface Market {
  marketId: string
  marketName: string
  /** The city in which it lies. */
  cityAreaId: string
}

/** What an organisation's managers see of it. */
export interface OrgDetail {
  orgLogo: string
  orgName: string
  orgShortName: string
  orgDesc: string
  professionDesc: string
  professionName: string
  businessAuth: Flag
  bankAuth: Flag
  personnelValue: string
  mergerName: string
}

/** The business licence under which an organisation was certified. */
export interface BusinessAuth {
  orgName: string
  orgLicenseCode: string
  legalPersonName: string
  legalPersonCardNo: string
  createTime: string
}

/** An account on which an organisation receives money. */
export interface OrgBank {
  orgBankId: string
  /** 1 the account to which its income is settled. */
  bankBizType: number
  /** 1 a bank card, 2 Alipay, 3 WeChat. */
  bankCardType: number
  openBankName: string
  /** The branch of a bank, elsewhere the nickname. */
  subbranchName: string
  bankAccountName: string
  bankAccountNo: string
  bankCardImage: string
  /** All of it as one text. */
  orgBankAccountInfo: string
  defaultReceive: Flag
}

/** A business that an organisation can open. `openState` 0 not applied for, 1 open, 2 under review, 3 refused. */
export interface OrgBusiness {
  businessType: number
  businessName: string
  businessDesc: string
  /** The name of a drawing, with its size and colour. */
  icon: string
  iconSize: string
  iconColor: string
  openState: number
  actionEvent: ActionEvent
}

/** An open business with its fee. */
export interface OrgBizOpen extends Pick<OrgBusiness, 'icon' | 'iconSize' | 'iconColor'> {
  orgBizName: string
  openStateDesc: string
  moneyStateDesc: string
  bizDesc: string
  /** Until when the fee is paid. */
  endTime: string
}

/** What a person fills in of an address; `areaId` is the street. */
export interface AddressForm {
  linkerName: string
  mobilePhone: string
  areaId: string
  address: string
}

/** An address with the names of its region, separated by commas. */
export interface PlacedAddress extends AddressForm, Seen {
  areaName: string
  threeLvAreaId: string
  threeLvAreaName: string
  streetName: string
}

/** An address of the organisation itself. */
export interface OrgAddress extends PlacedAddress {
  orgAddressId: string
  defaultSend: Flag
  defaultRefund: Flag
}

/** With whom an organisation deals: 1 a person, 2 an organisation. */
export interface Counterpart {
  identyType: IdentityType
  identyCode: string
}

/** An address that an organisation keeps for somebody to whom it sends goods. */
export interface OrgRelationAddress extends PlacedAddress, Counterpart {
  orgRelationAddressId: string
  defaultAddress: Flag
}

/** What a person fills in to get a collecting code, for themselves or for an organisation. */
export interface CollectCodeForm {
  applyName: string
  mobilePhone: string
  address: string
  /** 1 a personal account, 2 one of an enterprise. */
  accountType: number
  /** How the person came to apply: 1 when binding the settlement account, 2 otherwise. */
  source: number
}

/** An application for a collecting code. `state` 0 is pending, 1 accepted, 2 refused. */
export interface CollectCodeApply extends Seen {
  openAccountApplyId: string
  /** 1 a person, 2 an organisation. */
  applyType: IdentityType
  orgName: string
  orgLogo: string
  applyPersonName: string
  applyPersonLogo: string
  applyPersonImUserId: string
  applyName: string
  mobilePhone: string
  address: string
  applyAccountType: number
  applySource: number
  state: number
  handleNote: string
  createTime: string
  handleTime: string
}

/** What an organisation tells of the shop that it wants to open. */
export interface ShopApplication {
  inviteCode: string
  shopName: string
  shopIntro: string
  /** A category of the first level. */
  categoryId: number
  /** The district. */
  areaId: string
  address: string
}

/** A fee for a business: what it usually costs, and now. */
export interface OrgPayOrder {
  payTitle: string
  marketMoney: number
  money: number
}

type OrgAddressId = Pick<OrgAddress, 'orgAddressId'>
type OrgRelationAddressId = Pick<OrgRelationAddress, 'orgRelationAddressId'>

export interface OrganisationCalls {
  'org/query/getUserOrg': { ask: Nothing; data: UserOrg[] }

  'org-apply/getMyOrgApplyList': { ask: Nothing; data: OrgApply[] }
  'org-apply/getOrgApplyDetail': { ask: { orgApplyNo: string }; data: OrgApplyDetail }
  'org-apply/getLegalPersonRealAuth': { ask: Nothing; data: UserRealAuth }
  /** With the photo in the field "licenseImg". */
  'org-apply/orgLicenseOcr': { ask: Nothing; data: LicenseOcrResult }
  'org-apply/getOrgApplyFaceVerifyId': { ask: { metaInfo: string }; data: { certifyId: string } }
  /** With a number it changes that application. New photos are in "licenseImg", "legalPersonFrontImg", "legalPersonBackImg". */
  'org-apply/applyOrgAuth': {
    ask: OrgApplyForm & { orgApplyNo: string; certifyId?: string }
    data: { orgApplyNo: string }
  }
  'org-apply/cancleOrgApply': { ask: { orgApplyNo: string }; data: null }
  'profession/getProfessionList': { ask: Nothing; data: Profession[] }
  /** The trades that deal with each other in quick trade. */
  'profession/getQuickTradeProfessionList': { ask: Nothing; data: Profession[] }
  /** The markets of a trade, in one city or in all. */
  'market/getMarketList': { ask: { professionId: string; areaId?: string }; data: Market[] }

  'mgr/org/getMyOrgDetail': { ask: Nothing; data: OrgDetail }
  /** With the picture in the field "file". */
  'mgr/org/updateOrgLogo': { ask: Nothing; data: null }
  'mgr/org/updateOrgDesc': { ask: { orgDesc: string }; data: null }
  'mgr/org/updateProfessionDesc': { ask: { professionDesc: string }; data: null }
  'mgr/org/getBusinessAuth': { ask: Nothing; data: BusinessAuth }
  /** Code -3 when no account is bound. */
  'mgr/org/bank/getOrgBankSettle': { ask: Nothing; data: OrgBank }
  'mgr/org/bank/orgBindSettleBank': {
    ask: Pick<OrgBank, 'bankAccountName' | 'openBankName' | 'bankAccountNo' | 'subbranchName'>
    data: null
  }
  'mgr/public/info/getOrgBankReceiveList': { ask: Nothing; data: OrgBank[] }

  'mgr/org/business/getOrgBusinessList': { ask: Nothing; data: OrgBusiness[] }
  'mgr/org/org-biz/getOrgBizOpenList': { ask: Nothing; data: OrgBizOpen[] }
  'mgr/org/business/apply/openStockBusiness': { ask: Nothing; data: null }
  'mgr/org/business/apply/openSupplyBusiness': { ask: Nothing; data: null }
  /** Code 2 when there is nothing to apply for. The codes are joined with ",". */
  'mgr/org/business/shop-apply/applyShop': { ask: ShopApplication; data: { orgPayOrderCodes: string } }
  'mgr/org/business/shop-apply/getOrgPayOrderPayInfo': {
    ask: { orgPayOrderCodes: string }
    data: Pick<PayInfo, 'orderNum' | 'payMoney' | 'onItsWay' | 'over'> & { orgPayOrderList: OrgPayOrder[] }
  }
  'mgr/org/business/shop-apply/getOrgPayOrderPaySign': {
    ask: { orgPayOrderCodes: string; payChannelId: number }
    data: PaySign
  }
  'mgr/org/business/shop-apply/getPayTempData': { ask: { paySerialCode: string }; data: PayResult }
  'app/getShopOpenPrtocol': { ask: Nothing; data: { protocol: string } }
  'app/getStockOpenPrtocol': { ask: Nothing; data: { protocol: string } }
  'app/getSupplyOpenpPrtocol': { ask: Nothing; data: { protocol: string } }

  'mgr/org/address/org-address/getOrgAddressList': { ask: Nothing; data: OrgAddress[] }
  'mgr/org/address/org-address/getOrgAddressDetail': { ask: OrgAddressId; data: OrgAddress }
  'mgr/org/address/org-address/addOrgAddress': { ask: AddressForm; data: null }
  'mgr/org/address/org-address/updateOrgAddress': { ask: AddressForm & OrgAddressId & AsSeen; data: null }
  'mgr/org/address/org-address/deleteorgAddress': { ask: OrgAddressId; data: null }
  'mgr/org/address/org-address/setDefaultSendAddress': { ask: OrgAddressId; data: null }
  'mgr/org/address/org-address/setDefaultRefundAddress': { ask: OrgAddressId; data: null }

  'mgr/org/address/org-relation-address/getOrgRelationAddressList': {
    ask: Counterpart
    data: OrgRelationAddress[]
  }
  'mgr/org/address/org-relation-address/getOrgRelationAddressDetail': {
    ask: OrgRelationAddressId
    data: OrgRelationAddress
  }
  /** One address of a person, or the one that their goods usually go to. */
  'mgr/org/address/org-relation-address/getOrgRelationAddressUserDefault': {
    ask: { userAccountNo: string; orgRelationAddressId: string }
    data: OrgRelationAddress | null
  }
  'mgr/org/address/org-relation-address/addOrgRelationAddress': { ask: AddressForm & Counterpart; data: null }
  'mgr/org/address/org-relation-address/updateOrgRelationAddress': {
    ask: AddressForm & OrgRelationAddressId & AsSeen
    data: null
  }
  'mgr/org/address/org-relation-address/deleteorgRelationAddress': { ask: OrgRelationAddressId; data: null }
  'mgr/org/address/org-relation-address/setDefaultAdress': { ask: OrgRelationAddressId; data: null }

  'bank/open-account-apply/getOpenAccountBaseInfo': {
    ask: Nothing
    data: { trueName: string; mobilePhone: string; address: string }
  }
  'bank/open-account-apply/addOpenAccountApply': {
    ask: CollectCodeForm & { applyType: IdentityType }
    data: null
  }
  'bank/open-account-apply/updateOpenAccountApply': {
    ask: CollectCodeForm & AsSeen & { applyType: IdentityType; applyId: string }
    data: null
  }
  'bank/open-account-apply/getApplyDetail': {
    ask: { applyType: IdentityType }
    data: {
      applyDetail: CollectCodeApply | null
      /** Who serves the applicant at the bank. */
      serviceManager: { imUserId: string; employeeLogo: string }
      customerServiceTel: string
    }
  }
  'mgr/org/open-account-apply/queryApplyList': {
    ask: { state: number } & Partial<PageAsk>
    data: { unDealCnt: number; list: CollectCodeApply[] } & Omit<PageData<never>, 'records'>
  }
  'mgr/org/open-account-apply/getApplyDetailById': { ask: { applyId: string }; data: CollectCodeApply }
  'mgr/org/open-account-apply/agree': { ask: { applyId: string } & AsSeen; data: null }
  'mgr/org/open-account-apply/refuse': { ask: { applyId: string; handleNote: string } & AsSeen; data: null }
}
