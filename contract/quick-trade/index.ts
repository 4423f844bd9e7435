import type { ManageCalls } from './manage'
import type { OfferCalls } from './offer'
import type { QuickOrderCalls } from './order'

export interface QuickTradeCalls extends QuickOrderCalls, OfferCalls, ManageCalls {}
