import type { ProvidersCalls } from '@contract/providers'
import type { Handlers } from '../call'
import { askForService, decide, receivedInvitations } from '../records/customer-apply'
import { befriend } from '../records/friend'
import { asEmployee, identityOf } from '../records/identity'
import { serve } from '../records/service'

export const providers: Handlers<ProvidersCalls> = {
  'friends/addOrgServiceEmpApply'({ ask, identity }) {
    const provider = identityOf(2, ask.targetEmpCode)
    serve(provider, identity)
    befriend(identity, provider)
    return null
  },

  'emp/service-provider/addServiceProviderApplyByEmp'({ ask, employee }) {
    askForService(asEmployee(employee), identityOf(2, ask.spEmpCode))
    return null
  },
  'emp/service-provider/listApplyServiceProvider': ({ employee }) =>
    receivedInvitations(asEmployee(employee)),
  'emp/service-provider/agreeServiceApply'({ ask, employee }) {
    decide(asEmployee(employee), ask.customerApplyId, 1)
    return null
  },
  'emp/service-provider/refuseServiceApply'({ ask, employee }) {
    decide(asEmployee(employee), ask.customerApplyId, -1)
    return null
  },
}
