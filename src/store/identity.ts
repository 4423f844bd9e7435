import type { AccountInfo, IdentityType } from '@contract/account'
import type { UserOrg } from '@contract/organisation'

/** One of the person's identities as screens show it. */
export interface Identity {
  accountType: IdentityType
  identityName: string
  identityNo: string
  identityLogo: string
  imUserId: string
  orgName: string
  orgCode: string
  orgShortName: string
  jobName: string
  shopCode: string
}

/** A new record with what is shown for an identity that nobody knows. */
export const getIdentityStructure = (): Identity => ({
  accountType: 1,
  identityName: '--',
  identityNo: '',
  identityLogo: '',
  imUserId: '',
  orgName: '个人身份',
  orgCode: '',
  orgShortName: '个人身份',
  jobName: '--',
  shopCode: '--',
})

export const personalIdentity = (account: Partial<AccountInfo>): Identity => ({
  ...getIdentityStructure(),
  identityName: account.nickName ?? '',
  identityNo: account.userAccountNo ?? '',
  identityLogo: account.userLogo ?? '',
  imUserId: account.imUserId ?? '',
})

export const employeeIdentity = (org: UserOrg): Identity => ({
  accountType: 2,
  identityName: org.employeeName,
  identityNo: org.orgEmployeeNo,
  identityLogo: org.employeeLogo,
  imUserId: org.imUserId,
  orgName: org.orgName,
  orgCode: org.orgCode,
  orgShortName: org.orgShortName,
  jobName: org.jobName,
  shopCode: org.shopCode,
})
