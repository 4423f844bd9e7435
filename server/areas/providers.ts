import type { ProvidersCalls } from '@contract/providers'
import type { Handlers } from '../call'
import { befriend } from '../records/friend'
import { identityOf } from '../records/identity'
import { serve } from '../records/service'

export const providers: Handlers<ProvidersCalls> = {
  'friends/addOrgServiceEmpApply'({ ask, identity }) {
    const provider = identityOf(2, ask.targetEmpCode)
    serve(provider, identity)
    befriend(identity, provider)
    return null
  },
}
