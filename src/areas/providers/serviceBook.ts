import type { ContactsGroup, OrgService } from '@contract/contacts'
import { useServiceData } from '@/store/serviceData'

/** Shows a book of service providers in the store. */
export async function showBook(reading: Promise<{ serviceList: OrgService[]; group: ContactsGroup[] }>) {
  const book = await reading
  useServiceData().updateOrgService(book.serviceList)
  useServiceData().updateOrgServiceGroup(book.group)
  return book
}
