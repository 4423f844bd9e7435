import { commit } from '../database'
import { accounts } from '../records/account'
import { seedPeople } from './people'

/** Fills an empty server with sample data. */
export function seedOnce() {
  if (accounts.all().length) return
  seedPeople()
  commit()
}
