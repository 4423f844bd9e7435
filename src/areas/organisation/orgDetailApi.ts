import type { OrgBank } from '@contract/organisation'
import { changeOf } from '@/shell/changes'
import { read, replyTo, replyToChange } from '@/shell/http'

const change = changeOf('organisation')

/** What an organisation's managers see and change of it. */
export const orgDetailApi = {
  getOrgInfo: (orgCode: string) => read('mgr/org/getMyOrgDetail', {}, { orgCode }),
  updateOrgLogo: (orgCode: string, uri: string) =>
    change('mgr/org/updateOrgLogo', {}, { orgCode, files: [{ name: 'file', uri }] }),
  updateOrgDesc: (orgCode: string, orgDesc: string) =>
    change('mgr/org/updateOrgDesc', { orgDesc }, { orgCode }),
  updateProfessionDesc: (orgCode: string, professionDesc: string) =>
    change('mgr/org/updateProfessionDesc', { professionDesc }, { orgCode }),
  getBusinessAuth: (orgCode: string) => read('mgr/org/getBusinessAuth', {}, { orgCode }),

  getOrgBusinessList: (orgCode: string) => read('mgr/org/business/getOrgBusinessList', {}, { orgCode }),
  getOrgBizOpenList: (orgCode: string) => read('mgr/org/org-biz/getOrgBizOpenList', {}, { orgCode }),

  getOrgBankSettle: (orgCode: string) => replyTo('mgr/org/bank/getOrgBankSettle', {}, { orgCode }),
  orgBindSettleBank: (
    orgCode: string,
    bank: Pick<OrgBank, 'bankAccountName' | 'openBankName' | 'bankAccountNo' | 'subbranchName'>,
  ) => change('mgr/org/bank/orgBindSettleBank', bank, { orgCode }),
  getOrgBankReceiveList: (orgCode: string) => read('mgr/public/info/getOrgBankReceiveList', {}, { orgCode }),
}

/** The businesses that an organisation opens by agreeing. */
export const openBusinessApi = {
  getStockOpenPrtocol: () => read('app/getStockOpenPrtocol', {}),
  getSupplyOpenpPrtocol: () => read('app/getSupplyOpenpPrtocol', {}),
  openStockBusiness: (orgCode: string) =>
    replyToChange('mgr/org/business/apply/openStockBusiness', {}, { orgCode }),
  openSupplyBusiness: (orgCode: string) =>
    replyToChange('mgr/org/business/apply/openSupplyBusiness', {}, { orgCode }),
}
