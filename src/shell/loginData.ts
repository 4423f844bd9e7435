import { useAppData } from '@/store/appData'
import { useContactsData } from '@/store/contactsData'
import { useCustomerData } from '@/store/customerData'
import { useServiceData } from '@/store/serviceData'
import { $localCache } from './localCache'
import { runPlugged } from './plugged'
import { session } from './session'
import { startWork } from './startWork'
import { $token } from './token'
import { $ws } from './ws'

/** Starts all that a person who has just signed in needs, and waits for nothing. */
export function initLoginSuccData() {
  useAppData().changeIdentity({ identityType: 1 })
  runPlugged('signedIn')
  startWork()
}

/** Of the person who was signed in, only the phone number and the chat history stay on the phone. */
export function clearLoginData() {
  session.end()
  $token.clearLoginInfo()
  useAppData().clearAccountData()
  useContactsData().clearContactsData()
  useCustomerData().$reset()
  useServiceData().$reset()
  runPlugged('cleared')
  $localCache.clearLocalData()
  $ws.close()
}
