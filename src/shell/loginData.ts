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
 * Of the person who was signed in, only the phone number and the chat history stay on the phone. Gives the end of the
 * cleaning up, which would take along what the next person brings.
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
