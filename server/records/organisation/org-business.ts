import type { OrgBizOpen, OrgBusiness } from '@contract/organisation'
import { withQuery } from '@rules/addresses'
import { businessIcons, businessNames } from '@rules/businesses'
import { business, changeOrganisation, isOpen, organisations } from './organisation'

interface Kind {
  type: number
  desc: string
  /** Where it is opened, and where it is run once it is open. */
  pages: [opening: string, running: string]
  fee: string
}

const openingPages = '/pages/mgr/org/org-business'

const kinds: Kind[] = [
  {
    type: business.shop,
    desc: '在商城开店，向所有人销售商品',
    pages: [`${openingPages}/apply/shop/org-shop-apply-protocol`, '/pages/mgr/shop/shop_workbench'],
    fee: '已缴费',
  },
  {
    type: business.quick,
    desc: '在聊天中给客户开单收款',
    pages: ['/pages/mgr/quick-trade/open-quick/open-step01', '/pages/mgr/quick-trade/quick-workbench'],
    fee: '免费',
  },
  {
    type: business.supply,
    desc: '向其他企业供货，管理供应目录',
    pages: [`${openingPages}/org-supply-apply-protocol`, '/pages/mgr/supply/supply_workbench'],
    fee: '免费',
  },
  {
    type: business.stock,
    desc: '商品库存在发布商品时填写，本业务暂无单独的功能',
    pages: [
      `${openingPages}/org-stock-apply-protocol`,
      `/pages/mgr/org/biz-employee/biz-employee-list?orgBizType=${business.stock}`,
    ],
    fee: '免费',
  },
]

const drawingOf = (type: number) => ({ icon: businessIcons[type]!, iconSize: '48upx', iconColor: '#f08a24' })

/** What an organisation can open, or has opened. */
export function offeredBusinesses(orgCode: string): OrgBusiness[] {
  const organisation = organisations.get(orgCode)!
  const { shopCode } = organisation
  return kinds.map(({ type, desc, pages: [opening, running] }) => {
    const open = isOpen(organisation, type)
    const page = open ? withQuery(running, { shopCode }) : opening
    return {
      businessType: type,
      businessName: businessNames[type]!,
      businessDesc: desc,
      ...drawingOf(type),
      openState: open ? 1 : 0,
      actionEvent: { actionType: 'navigateTo', actionContent: page },
    }
  })
}

export const openBusinessesOf = (orgCode: string): OrgBizOpen[] =>
  kinds
    .filter(({ type }) => isOpen(organisations.get(orgCode)!, type))
    .map(({ type, desc, fee }) => ({
      ...drawingOf(type),
      orgBizName: businessNames[type]!,
      openStateDesc: '已开通',
      moneyStateDesc: fee,
      bizDesc: desc,
      endTime: '',
    }))

/** Opens a business that costs nothing. */
export function addBusiness(orgCode: string, type: number) {
  const organisation = organisations.get(orgCode)!
  if (isOpen(organisation, type)) return
  changeOrganisation(orgCode, { openBusinesses: [...organisation.openBusinesses, type] })
}
