import type { SuppliedCustomer } from '@contract/customers'

/** The customer that the pages for supplies are opened with. */
export const suppliedCustomer = ({
  customerType,
  customerCode = '',
}: Record<string, string | undefined>): SuppliedCustomer => ({
  customerType: customerType === '2' ? 2 : 1,
  customerCode,
})
