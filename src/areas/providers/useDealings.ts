import type { OrgService } from '@contract/contacts'
import { chatPage, providerBuyPage } from '@rules/pages'
import { usePage } from '@/components/page/usePage'
import { useAppData } from '@/store/appData'

/** How the person, or an employee of the organisation, deals with service providers. */
export function useDealings(myOrgCode: string) {
  const appData = useAppData()
  const { navigateTo } = usePage()
  return {
    buy: ({ orgCode, customerManagerCode }: Pick<OrgService, 'orgCode' | 'customerManagerCode'>) =>
      navigateTo(providerBuyPage(orgCode, customerManagerCode)),
    /** Writes to somebody who works there. */
    chat: ({
      employeeImUserId: targetUserId,
      customerManagerCode: targetIdentyCode,
    }: Pick<OrgService, 'employeeImUserId'> & { customerManagerCode?: string }) =>
      navigateTo(
        chatPage({
          myUserId: appData.getIdentityByOrgCode(myOrgCode).imUserId,
          targetUserId,
          targetIdentyType: 2,
          targetIdentyCode,
        }),
      ),
  }
}
