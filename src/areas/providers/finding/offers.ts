import type { CustomerInvitation } from '@contract/customers'
import type { ApplicationKind } from '@/components/people/ReceivedApplications.vue'

/** What people and employees are shown alike of the organisations that offer to serve them. */
export const offers: Pick<ApplicationKind<CustomerInvitation>, 'title' | 'wish' | 'from'> = {
  title: '收到的申请',
  wish: '申请成为您的服务商联系人',
  from: (offer) => ({
    logo: offer.inviteOrgEmployeeLogo,
    name:
      offer.inviteOrgEmployeeOutsideState === 1
        ? offer.inviteOrgEmployeeOutsideEmployeeName
        : offer.inviteOrgEmployeeName,
    text: offer.orgName,
    identyType: 2,
    identyCode: offer.inviteOrgEmployeeNo,
  }),
}
