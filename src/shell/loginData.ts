import { useAppData } from '@/store/appData'
import { useContactsData } from '@/store/contactsData'
import { useCustomerData } from '@/store/customerData'
import { useServiceData } from '@/store/serviceData'
import { loads } from './loader'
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

/** What is left of people who have signed out is being cleaned away. */
let cleaning: Promise<unknown> = Promise.resolve()

/**
 * Removes all of the person who was signed in but the phone number and the chats. Nobody signs in before it has ended, or their
 * data would go too.
 */
export function clearLoginData() {
  session.end()
  $token.clearLoginInfo()
  useAppData().clearAccountData()
  useContactsData().clearContactsData()
  useCustomerData().$reset()
  useServiceData().$reset()
  loads.forget()
  cleaning = Promise.all([cleaning, runPlugged('cleared')])
  $localCache.clearLocalData()
  $ws.close()
  return cleaning
}
