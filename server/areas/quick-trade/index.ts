import type { QuickTradeCalls } from '@contract/quick-trade'
import type { Handlers } from '../../call'
import { manage } from './manage'
import { offers } from './offer'
import { orders } from './order'

export const quickTrade: Handlers<QuickTradeCalls> = { ...orders, ...offers, ...manage }
