import type { MessageCalls } from '@contract/message'
import type { Handlers } from '../call'
import { countPending } from '../records/applying/employee-apply'
import { countNewCustomers, countNewProviders } from '../records/contacts/service-wish'
import { asEmployee, personal } from '../records/identity/identity'
import { noticePage, readNotices } from '../records/identity/notice'
import { employeesOf, isManager } from '../records/organisation/employee'

export const message: Handlers<MessageCalls> = {
  'message/getAllIdentyMessage': ({ caller }) => [
    { ...personal(caller), ...noticePage(personal(caller), {}) },
    ...employeesOf(caller.userAccountNo).map((employee) => ({
      ...asEmployee(employee),
      ...noticePage(asEmployee(employee), {}),
      newApplyEmpNum: isManager(employee) ? countPending(employee.orgCode) : 0,
      myCustomerNumTip: countNewCustomers(employee.orgEmployeeNo),
      myServiceProviderNumTip: countNewProviders(employee.orgEmployeeNo),
    })),
  ],
  'message/getMyMessagePage': ({ ask, caller }) => noticePage(personal(caller), ask),
  'message/readAccountMessage'({ caller }) {
    readNotices(personal(caller))
  },
  'emp/message/queryEmpMessage': ({ ask, employee }) => noticePage(asEmployee(employee), ask),
  'emp/message/readOrgMessage'({ employee }) {
    readNotices(asEmployee(employee))
  },
}
