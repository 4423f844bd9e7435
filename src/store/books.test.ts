import { answer, refused } from '@/test-phone'
import type { OrgCustomer, OrgService } from '@contract/contacts'
import { expect, test } from 'vitest'
import { orgCustomerMgr } from '@/areas/customers/orgCustomerMgr'
import { orgServiceApi } from '@/areas/providers/orgServiceApi'
import { useCustomerData } from './customerData'
import { useServiceData } from './serviceData'

test("the book of one organisation is never shown as another's, also when that one cannot be read", async () => {
  const customerList = [{ orgCustomerId: 'c' } as OrgCustomer]
  const serviceList = [{ orgServiceId: 's' } as OrgService]
  answer({
    'mgr/org/org-customer/listOrgCustomer': { customerList, group: [] },
    'mgr/org/org-service/listOrgService': { serviceList, group: [] },
  })
  const books = (orgCode: string) => [useCustomerData().getBook(orgCode), useServiceData().getBook(orgCode)]
  const readBoth = (orgCode: string) =>
    Promise.allSettled([orgCustomerMgr.listOrgCustomer(orgCode), orgServiceApi.listOrgService(orgCode)])

  expect(books('')).toEqual([undefined, undefined])
  await readBoth('A')
  answer({
    'mgr/org/org-customer/listOrgCustomer': refused,
    'mgr/org/org-service/listOrgService': refused,
  })
  await readBoth('B')
  expect(books('A')).toEqual([
    { customerList, group: [] },
    { serviceList, group: [] },
  ])
  expect(books('B')).toEqual([undefined, undefined])
})
