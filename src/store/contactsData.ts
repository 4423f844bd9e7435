import type { IdentityContacts, LetterGroup, MobileContact } from '@contract/contacts'
import { same } from '@rules/addresses'
import { findIdentity, type WhichIdentity } from '@rules/identity'
import { defineStore } from 'pinia'

type Fields = Omit<IdentityContacts, keyof WhichIdentity>
type Change<Field extends keyof Fields> = WhichIdentity & Pick<Fields, Field>

/** Sets fields of one identity's entry. An identity without entry gets none. */
function set(list: IdentityContacts[], { identyType, orgCode, ...fields }: WhichIdentity & Partial<Fields>) {
  const entry = findIdentity(list, identyType, orgCode)
  if (entry) Object.assign(entry, fields)
}

/** Whom each of the person's identities knows. */
export const useContactsData = defineStore('contactsData', {
  state: () => ({
    contactsList: [] as IdentityContacts[],
    /** People of the phone's address book who have an account. */
    mobileContacts: [] as LetterGroup<MobileContact>[],
  }),

  getters: {
    getContactsList: (state) => state.contactsList,
    getGroupList: (state) => (identyType: WhichIdentity['identyType'], orgCode?: string) =>
      findIdentity(state.contactsList, identyType, orgCode)?.groupList ?? [],
    getFriendsList: (state) => (identyType: WhichIdentity['identyType'], orgCode?: string) =>
      findIdentity(state.contactsList, identyType, orgCode)?.letterGroupFriendsList ?? [],
    getOrgServiceUseSortList: (state) => (identyType: WhichIdentity['identyType'], orgCode?: string) =>
      findIdentity(state.contactsList, identyType, orgCode)?.orgServiceUseSortList,

    getPersonalFriends: (state) => findIdentity(state.contactsList, 1)?.letterGroupFriendsList ?? [],
    getPersonalGroupList: (state) => findIdentity(state.contactsList, 1)?.groupList ?? [],
    getPersonalApplyUnreadNum: (state) => findIdentity(state.contactsList, 1)?.applyUnreadNum ?? 0,
    getPersonalServiceProviderTips: (state) => findIdentity(state.contactsList, 1)?.serviceProviderTips ?? 0,
    getPersonalServiceProviderList: (state) => findIdentity(state.contactsList, 1)?.serviceProviderList ?? [],

    getEmpFriends: (state) => (orgCode: string) =>
      findIdentity(state.contactsList, 2, orgCode)?.letterGroupFriendsList ?? [],
    getEmpGroupList: (state) => (orgCode: string) =>
      findIdentity(state.contactsList, 2, orgCode)?.groupList ?? [],
    getEmpApplyUnreadNum: (state) => (orgCode: string) =>
      findIdentity(state.contactsList, 2, orgCode)?.applyUnreadNum ?? 0,
    getEmpApplyUnreadNumByEmpCode: (state) => (employeeNo: string) =>
      state.contactsList.find((entry) => entry.identyType === 2 && same(entry.identyCode, employeeNo))
        ?.applyUnreadNum ?? 0,
    getEmpServiceProviderTips: (state) => (orgCode: string) =>
      findIdentity(state.contactsList, 2, orgCode)?.serviceProviderTips ?? 0,
    getEmpServiceProviderList: (state) => (orgCode: string) =>
      findIdentity(state.contactsList, 2, orgCode)?.serviceProviderList ?? [],
    getOrgCustomerList: (state) => (orgCode: string) =>
      findIdentity(state.contactsList, 2, orgCode)?.orgCustomerList ?? [],
    getOrgCustomerGroupList: (state) => (orgCode: string) =>
      findIdentity(state.contactsList, 2, orgCode)?.orgCustomerGroupList ?? [],
  },

  actions: {
    updateContactsList(list: IdentityContacts[]) {
      this.contactsList = list
    },
    updateMobileContacts(list: LetterGroup<MobileContact>[]) {
      this.mobileContacts = list
    },

    refreshContacts({
      identyType,
      orgCode,
      identyContacts,
    }: WhichIdentity & { identyContacts: IdentityContacts }) {
      const entry = findIdentity(this.contactsList, identyType, orgCode)
      if (entry) this.contactsList.splice(this.contactsList.indexOf(entry), 1, identyContacts)
    },
    refreshContactsApply(change: Change<'applyList'>) {
      const applyUnreadNum = change.applyList.filter((apply) => apply.readState === 0).length
      set(this.contactsList, { ...change, applyUnreadNum })
    },
    refreshServiceProvider(change: Change<'serviceProviderList'>) {
      set(this.contactsList, change)
    },
    refreshServiceUseSortList(change: Change<'orgServiceUseSortList'>) {
      set(this.contactsList, change)
    },
    updateMyServiceProviderTips(change: Change<'serviceProviderTips'>) {
      set(this.contactsList, change)
    },
    updateApplyUnreadNum(change: Change<'applyUnreadNum'>) {
      set(this.contactsList, change)
    },

    clearContactsData() {
      this.$reset()
    },
  },
})
