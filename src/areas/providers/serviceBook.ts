import type { ContactsGroup, OrgService } from '@contract/contacts'
import { useServiceData } from '@/store/serviceData'

/** Shows service providers in the store; `orgCode` names the organisation whose whole book they are. */
export async function showBook(
  reading: Promise<{ serviceList: OrgService[]; group: ContactsGroup[] }>,
  orgCode?: string,
) {
  const book = await reading
  useServiceData().updateOrgService(book.serviceList, orgCode)
  useServiceData().updateOrgServiceGroup(book.group)
  return book
}
