import { withQuery } from '@rules/addresses'
import { userCardPage } from '@rules/pages'
import { useAppData } from '@/store/appData'

/**
 * Leads to the card of a person who was found: 1 by number, 2 in the phone book. Who belongs to organisations says
 * first as whom they look.
 */
export function foundPersonPage(source: 1 | 2, targetIdentyCode: string) {
  const target = { source, targetIdentyType: 1, targetIdentyCode } as const
  return useAppData().orgList.length
    ? withQuery('/pages/open/info/select-identy', target)
    : userCardPage({ ...target, myIdentyType: 1, myOrgCode: '' })
}
