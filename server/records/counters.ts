import type { BusinessCount } from '@contract/action'
import { countCart } from './cart'
import { countNewCustomers, countNewProviders } from './customer-apply'
import { countPending } from './employee-apply'
import { isManager, type Employee } from './employee'

// The numbers behind the badges, counted whenever somebody asks.

export const userCounts = (userAccountNo: string): BusinessCount[] => [
  { type: 'userShoppingcartNum', num: countCart(userAccountNo) },
]

export const orgCounts = (employee: Readonly<Employee>): BusinessCount[] => [
  { type: 'orgEmployeeJoinApply', num: isManager(employee) ? countPending(employee.orgCode) : 0 },
  { type: 'myCustomerNumTip', num: countNewCustomers(employee.orgEmployeeNo) },
  { type: 'myServiceProviderNumTip', num: countNewProviders(employee.orgEmployeeNo) },
]
