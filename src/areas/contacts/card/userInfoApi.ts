import type { IdentityType } from '@contract/account'
import { read } from '@/shell/http'
import type { Sides } from '@/areas/contacts/sides'

/** Who somebody is, and what they are to the person's identities. */
export const userInfoApi = {
  initUserInfo: (userIdentyCode: string, userIdentyType: IdentityType) =>
    read('user-info/getUserInfo', { userIdentyCode, userIdentyType }),
  initIdentyContacts: ({ myOrgCode: orgCode, ...sides }: Sides) =>
    read('user-info/getIdentyContacts', sides, { orgCode }),
  initAllContacts: (userIdentyCode: string, userIdentyType: IdentityType) =>
    read('user-info/getAllContacts', { userIdentyCode, userIdentyType }),
  getAddIdenty: (userIdentyCode: string, userIdentyType: IdentityType) =>
    read('user-info/getAddIdenty', { userIdentyCode, userIdentyType }),
}
