import { staffName } from '@rules/names'
import { useAppData } from '@/store/appData'

/** Whose contacts a page is about, for the head in its title bar. */
export function identityHead(orgCode: string) {
  const { accountInfo, getOrgInfo } = useAppData()
  if (!orgCode)
    return { identityName: '我', orgName: accountInfo.nickName, identityLogo: accountInfo.userLogo }
  const { orgName, employeeName, employeeLogo } = getOrgInfo(orgCode)
  return { identityName: orgName, orgName: employeeName, identityLogo: employeeLogo }
}

/** The same where the other side knows an employee by the outside name. */
export function outsideHead(orgCode: string) {
  const org = useAppData().getOrgInfo(orgCode)
  const shown = orgCode ? { orgName: staffName(org) } : { identityName: '' }
  return { ...identityHead(orgCode), ...shown }
}
