import { restart, storedKeys } from '@/test-phone'
import type { AccountInfo, IdentityQrcode } from '@contract/account'
import type { IdentityContacts, OrgService } from '@contract/contacts'
import type { IdentityMessage } from '@contract/message'
import type { OrgApply, UserOrg } from '@contract/organisation'
import { expect, test } from 'vitest'
import { useAppData } from '@/store/appData'
import { useContactsData } from '@/store/contactsData'
import { useServiceData } from '@/store/serviceData'
import { $localCache } from './localCache'

function saveAll() {
  $localCache.saveAccountInfo({ userAccountNo: 'U1' } as AccountInfo)
  $localCache.saveMyOrgList([{ orgCode: 'A', orgEmployeeNo: 'E1' } as UserOrg])
  $localCache.saveMyOrgApplyList([{ orgApplyNo: 'P1' } as OrgApply])
  $localCache.saveShoppingcartNum(3)
  $localCache.saveIm([{ imUserId: 'im1', accountNo: 'U1', platAccountType: 1 }])
  $localCache.saveContactsList([{ identyType: 1, applyUnreadNum: 2 } as IdentityContacts])
  $localCache.saveOrgService([{ orgServiceId: 'S1' } as OrgService])
  $localCache.saveIdentyMessageList([{ identyType: 1, unreadNum: 4 } as IdentityMessage])
  $localCache.saveIdentyQrcodeList([{ identyType: 1, qrcodeJson: 'q' } as IdentityQrcode])
}

test('the app opens with what the last run knew', () => {
  saveAll()
  useAppData().updateOrgList([{ orgCode: 'A', orgEmployeeNo: 'E1' } as UserOrg])
  useAppData().changeIdentity({ identityType: 2, orgIndex: 0 })
  restart()
  $localCache.loadLocalToStore()
  const appData = useAppData()
  expect(appData.accountInfo).toEqual({
    userAccountNo: 'U1',
    userBusinessCountList: [{ type: 'userShoppingcartNum', num: 3 }],
  })
  expect(appData.getCurrentIdentity).toMatchObject({ accountType: 2, identityNo: 'E1' })
  expect(appData.orgApplyList).toHaveLength(1)
  expect(appData.getIdentyMessageUnreadCnt(1)).toBe(4)
  expect(appData.identyQrcodeList).toHaveLength(1)
  expect(useContactsData().getPersonalApplyUnreadNum).toBe(2)
  expect(useServiceData().orgService).toHaveLength(1)
  expect($localCache.getIm()).toHaveLength(1)
})

test('after signing out, the next start finds nothing of the person', () => {
  saveAll()
  useAppData().changeIdentity({ identityType: 1 })
  $localCache.clearLocalData()
  expect(storedKeys()).toEqual(['_identityCode', '_identityType', '_orgCode', '_orgIndex'])
  restart()
  const before = JSON.stringify(useAppData().$state)
  $localCache.loadLocalToStore()
  expect(JSON.stringify(useAppData().$state)).toBe(before)
  expect($localCache.getIm()).toBe('')
})

test('an empty list and a count of 0 are passed by', () => {
  $localCache.saveAccountInfo({
    userBusinessCountList: [{ type: 'userShoppingcartNum', num: 5 }],
  } as AccountInfo)
  $localCache.saveShoppingcartNum(0)
  $localCache.saveMyOrgList([])
  $localCache.loadLocalToStore()
  expect(useAppData().getUserBusinessCountList).toEqual([{ type: 'userShoppingcartNum', num: 5 }])
  expect(useAppData().identityType).toBe(1)
})
