import { $appUpdate } from '@/shell/appUpdate'
import { $areaData } from '@/shell/region'
import { $ws } from '@/shell/ws'

/** What a signed-in app does by itself once its home page stands. Gives a function that ends what has not begun. */
export function startWork() {
  $ws.checkWs()
  const timers = [
    setTimeout(async () => (await import('@/areas/im/timInit')).$timInit.checkImOnlineLoad(), 2000),
    setTimeout(() => $appUpdate.checkAppUpdate(), 2000),
    setTimeout(() => $areaData.checkAreaDataUpdate(), 5000),
  ]
  return () => timers.forEach(clearTimeout)
}
