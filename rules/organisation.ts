import type { OrgApplyDetail } from '@contract/organisation'

/** To how many a person can belong. Each has a chat account of its own, and a phone can't hold more. */
export const mostOrganisations = 5
export const noMoreOrganisations = `最多只能加入${mostOrganisations}个企业/组织`

/** What an organisation can be. */
export const orgTypes = [
  { value: '100', label: '企业' },
  { value: '200', label: '个体工商' },
]

/** How many people work there. */
export const personnelSizes = [
  { value: '1', label: '1-10人' },
  { value: '2', label: '10-50人' },
  { value: '3', label: '50-100人' },
  { value: '4', label: '100-500人' },
  { value: '5', label: '500-1000人' },
  { value: '6', label: '1000人以上' },
]

/** What an application for certification holds before anything is filled in. */
export const blankApply = {
  orgTypeId: '',
  orgTypeName: '',
  orgLicenseCode: '',
  orgShortName: '',
  professionId: '',
  professionName: '',
  orgAreaId: '',
  orgAreaCityId: '',
  areaName: '',
  orgAddress: '',
  personnelNum: '',
  personnelName: '',
  legalPersonName: '',
  legalPersonCardNo: '',
  legalPersonFrontUrl: '',
  legalPersonBackUrl: '',
  settleBankInfoType: 2,
  openBankName: '',
  subbranchName: '',
  bankAccountName: '',
  bankAccountNo: '',
  marketId: '',
  marketName: '',
  licenseUrl: '',
  refuseReason: '',
} satisfies Partial<OrgApplyDetail>
