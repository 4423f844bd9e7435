import type { AccountCalls } from './account'
import type { ActivityCalls } from './activity'
import type { AppCalls } from './app'
import type { Seen } from './calls'
import type { CategoryCalls } from './category'
import type { ChatCalls } from './chat'
import type { ContactsCalls } from './contacts'
import type { CustomersCalls } from './customers'
import type { FinanceCalls } from './finance'
import type { ImCalls } from './im'
import type { LoginCalls } from './login'
import type { MadeOrderCalls } from './made-order'
import type { MallCalls } from './mall'
import type { MembersCalls } from './members'
import type { MessageCalls } from './message'
import type { OrganisationCalls } from './organisation'
import type { PayCalls } from './pay'
import type { PersonalCalls } from './personal'
import type { ProvidersCalls } from './providers'
import type { QuickTradeCalls } from './quick-trade'
import type { RegionCalls } from './region'
import type { RightsCalls } from './rights'
import type { ShopCalls } from './shop'
import type { ShopChatCalls } from './shop-chat'
import type { StorefrontCalls } from './storefront'
import type { ValidateCalls } from './validate'

/** Every call of the server. */
export interface Calls
  extends
    ActivityCalls,
    AppCalls,
    LoginCalls,
    ValidateCalls,
    AccountCalls,
    OrganisationCalls,
    MessageCalls,
    MembersCalls,
    CategoryCalls,
    ChatCalls,
    ContactsCalls,
    CustomersCalls,
    FinanceCalls,
    ImCalls,
    MadeOrderCalls,
    MallCalls,
    PayCalls,
    PersonalCalls,
    ProvidersCalls,
    QuickTradeCalls,
    RegionCalls,
    RightsCalls,
    ShopCalls,
    ShopChatCalls,
    StorefrontCalls {}
export type Path = keyof Calls
export type Ask<P extends Path> = Calls[P]['ask']
/** The same with the sign of what the person has seen, wherever the server takes one. */
export type SignedAsk<P extends Path> = Ask<P> & Pick<Seen, keyof Seen & keyof Ask<P>>
export type Data<P extends Path> = Calls[P]['data']

/** The calls that ask for exactly this, and answer so. */
export type PathFor<Asked, Answer> = {
  [P in Path]: [Asked, Ask<P>, Data<P>] extends [Ask<P>, Asked, Answer] ? P : never
}[Path]
