import { transaction } from '../database'
import { accounts } from '../records/account/account'
import { seedBusiness } from './business'
import { seedChats } from './chats'
import { seedCompanies } from './companies'
import { seedNotices } from './notices'
import { seedOrganisations } from './organisations'
import { seedPeople } from './people'
import { seedQuickTrade } from './quick-trade'
import { seedRelations } from './relations'
import { openShops, seedShops } from './shops'
import { seedSupply } from './supply'

/** Fills an empty server with sample data. */
export function seedOnce() {
  if (accounts.count()) return
  transaction(() => {
    const people = seedPeople()
    const organisations = seedOrganisations(people)
    seedCompanies()
    seedRelations(people, organisations)
    seedBusiness(people, organisations)
    openShops(organisations)
    seedSupply(people, organisations)
    seedShops(people)
    seedQuickTrade(people, organisations)
    seedNotices(people, organisations)
    seedChats(people, organisations)
  })
}
