import type { OrganisationRecord } from '@contract/organisation'
import { collection } from '../../database'
import { findable } from '../../findable'
import { command, tellChange } from '../../reach'
import { readersOf } from '../../readers'
import { membersOf } from './employee'

/** The businesses that an organisation can open. */
export const business = { shop: 1, supply: 2, purchase: 3, stock: 4, quick: 7 } as const

export interface Organisation extends OrganisationRecord {
  openBusinesses: number[]
  /** Handles the applications for collecting codes. */
  bank: boolean
  /** Menu entries that only its managers see, by their ids. */
  hiddenMenus: string[]
  /** The branch of trade, and its name with that of the trade. */
  professionId: string
  professionName: string
  orgDesc: string
  professionDesc: string
  /** How many people work there, as words. */
  personnelValue: string
  /** The region as one text, and the address within it. */
  mergerName: string
  orgAddress: string
  /** The city. */
  cityAreaId: string
  /** The market there; one that nobody knows has only a name. */
  marketId: string
  marketName: string
  /** The regulated categories of goods in which it may sell. */
  qualifications: string[]
}

const blank = {
  professionId: '',
  professionName: '',
  orgDesc: '',
  professionDesc: '',
  personnelValue: '',
  mergerName: '',
  orgAddress: '',
  cityAreaId: '',
  marketId: '',
  marketName: '',
  qualifications: [] as string[],
}

export const organisations = collection<Organisation, typeof blank>('organisation', 'orgCode', blank)

/** All organisations, by their names. */
export const orgSearch = findable(
  'organisation',
  organisations,
  ({ orgName, orgShortName }) => `${orgName} ${orgShortName}`,
  { age: () => 0 },
)

export const isOpen = (organisation: Readonly<Organisation>, type: number) =>
  organisation.openBusinesses.includes(type)

export function addOrganisation(fields: Partial<Organisation> & Pick<Organisation, 'orgCode' | 'orgName'>) {
  const organisation = organisations.add({
    orgShortName: fields.orgName,
    orgLogo: '',
    orgTypeId: '100',
    shopCode: '',
    openBusinesses: [],
    bank: false,
    hiddenMenus: [],
    showActivity: 0,
    activityImgUrl: '',
    activityImgHeight: '',
    activityLinkUrl: '',
    showQuickPlan: 0,
    quickPopularizePlan: 0,
    ...fields,
  })
  orgSearch.keep(organisation.orgCode, undefined, organisation)
  return organisation
}

/** All who work in an organisation learn that it is another one now, and whoever looks at its page. */
export function tellOrganisation(orgCode: string) {
  const accounts = membersOf(orgCode).map(({ userAccountNo }) => userAccountNo)
  for (const account of accounts) command(account, 'refreshUserData', null)
  tellChange('organisation', orgCode, [...accounts, ...readersOf('organisation', orgCode)])
}

export function changeOrganisation(orgCode: string, fields: Partial<Organisation>) {
  orgSearch.keep(orgCode, organisations.get(orgCode), organisations.change(orgCode, fields))
  tellOrganisation(orgCode)
}
