import { $account } from './account'
import { $areaData } from './region'
import { runPlugged } from './plugged'
import { session } from './session'
import { $ws } from './ws'

/** Starts all that runs while somebody is signed in, and waits for nothing. */
export function startWork() {
  $account.initAccountInfo()
  $ws.initWs(true)
  const samePerson = session.begin()
  const after = (ms: number, work: () => unknown) => setTimeout(() => samePerson() && work(), ms)
  after(2000, () => runPlugged('settled'))
  after(5000, $areaData.checkAreaDataUpdate)
}
