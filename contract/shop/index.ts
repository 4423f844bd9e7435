import type { GoodsCalls } from './goods'
import type { PublishCalls } from './publish'
import type { StaffCalls } from './staff'
import type { WindowCalls } from './window'

export interface ShopCalls extends PublishCalls, GoodsCalls, WindowCalls, StaffCalls {}
