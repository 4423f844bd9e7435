import { transaction } from '../server/database'
import { addOrganisation } from '../server/records/organisation/organisation'
import { companies } from '../server/seed/companies'
import { samplePhones } from '../server/seed/phones'
import { timeOf } from './calls'

/** What the first page of a search takes at a server with so many organisations more. */
const measure = (count: number) =>
  timeOf(
    'serviceProvider/personalServiceProviderSort/searchServiceProvider',
    {
      keyword: '批发',
      professionId: '01',
      areaIds: ['510100'],
      marketIds: [],
      findType: 'findAll',
      pageNo: 1,
      pageSize: 20,
    },
    () => {
      transaction(() => {
        for (let n = 0; n < count; n++) {
          const [name, professionId, marketId, orgDesc] = companies[n % companies.length]!
          const place = { professionId, marketId, cityAreaId: '510100' }
          addOrganisation({ orgCode: `9${n}`, orgName: `${name}${n}分公司`, orgDesc, ...place })
        }
      })
      return { phone: samplePhones.person }
    },
  )

/** Among 10,000 organisations, beside those of the sample data alone. */
export const providerSearch = {
  names: ['provider-search'],
  run: async () => [
    { name: 'provider-search', median: await measure(10_000), unit: 'ms', baseline: await measure(0) },
  ],
}
