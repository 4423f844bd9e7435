import type { AccountCalls } from './account'
import type { AppCalls } from './app'
import type { ChatCalls } from './chat'
import type { ContactsCalls } from './contacts'
import type { CustomersCalls } from './customers'
import type { ImCalls } from './im'
import type { LoginCalls } from './login'
import type { MembersCalls } from './members'
import type { MessageCalls } from './message'
import type { OrganisationCalls } from './organisation'
import type { PersonalCalls } from './personal'
import type { ProvidersCalls } from './providers'
import type { RegionCalls } from './region'
import type { RightsCalls } from './rights'
import type { StorefrontCalls } from './storefront'
import type { ValidateCalls } from './validate'

/** Every call of the server. */
export interface Calls
  extends
    AppCalls,
    LoginCalls,
    ValidateCalls,
    AccountCalls,
    OrganisationCalls,
    MessageCalls,
    MembersCalls,
    ChatCalls,
    ContactsCalls,
    CustomersCalls,
    ImCalls,
    PersonalCalls,
    ProvidersCalls,
    RegionCalls,
    RightsCalls,
    StorefrontCalls {}
export type Path = keyof Calls
export type Ask<P extends Path> = Calls[P]['ask']
export type Data<P extends Path> = Calls[P]['data']
