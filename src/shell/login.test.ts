import { answer, storedKeys } from '@/test-phone'
import type { AccountInfo } from '@contract/account'
import type { ContactsGroup, IdentityContacts } from '@contract/contacts'
import type { IdentityMessage } from '@contract/message'
import type { UserOrg } from '@contract/organisation'
import { expect, test, vi } from 'vitest'
import { reLaunch, switchTab } from '@/platform/pages/stack'
import { useAppData } from '@/store/appData'
import { useContactsData } from '@/store/contactsData'
import { useCustomerData } from '@/store/customerData'
import { useServiceData } from '@/store/serviceData'
import { $localCache } from './localCache'
import { $login, type LoginPage } from './login'
import { plugIn, type Plugged } from './plugged'
import { $token } from './token'

vi.mock('@/platform/pages/stack')

test('signing out empties the stores and the phone, also when the areas cannot be told', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const stores = [useAppData(), useContactsData(), useCustomerData(), useServiceData()]
  const known = () => JSON.stringify(stores.map((store) => store.$state))
  const nothing = known()

  $token.setTokenAndRefresh('t', 1, 'r', 1)
  $localCache.saveAccountInfo({ userAccountNo: 'U1' } as AccountInfo)
  useAppData().updateAccountInfo({ userAccountNo: 'U1' } as AccountInfo)
  useAppData().updateOrgList([{ orgCode: 'A', orgEmployeeNo: 'E1' } as UserOrg])
  useAppData().updateIdentyMessageList([{ identyType: 1, unreadNum: 4 } as IdentityMessage])
  useContactsData().updateContactsList([{ identyType: 1 } as IdentityContacts])
  useCustomerData().updateCustomerGroup([{} as ContactsGroup])
  useServiceData().updateOrgServiceGroup([{} as ContactsGroup])

  await $login.clearLoginInfo()
  expect(known()).toBe(nothing)
  expect(storedKeys()).toEqual([])
  expect(reLaunch).toHaveBeenCalledWith('/pages/login/login?type=0')
  await vi.waitFor(() => expect(warn).toHaveBeenCalledOnce())
})

test('who signs in waits until the last person is cleaned away', async () => {
  let finish = () => {}
  const cleaned = new Promise<void>((resolve) => (finish = resolve))
  plugIn(async () => ({ default: { cleared: [() => cleaned], signedIn: [] } as Partial<Plugged> as Plugged }))
  vi.stubGlobal('WebSocket', class extends EventTarget {})
  answer({
    'login/phoneLogin': {
      token: 't',
      tokenExpireTime: 1,
      refreshToken: 'r',
      refreshTokenExpireTime: 1,
      newAccount: false,
    },
  })
  $login.sendThis({ phoneData: '13800000001', verCode: '123456', isRotate: false } as LoginPage)

  const entered = $login.phoneLogin()
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect($token.getToken()).toBeFalsy()
  finish()
  await entered
  expect($token.getToken()).toBe('t')
  expect(switchTab).toHaveBeenCalledWith('/pages/index/index')
})
