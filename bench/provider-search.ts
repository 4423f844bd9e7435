import type { ProviderSearch } from '@contract/providers'
import { addressOf } from '@contract/calls'
import { resolveConfig } from 'vite'
import { createServer } from '../server/app'
import { transaction } from '../server/database'
import { findByPhone } from '../server/records/account/account'
import { startSession } from '../server/records/account/session'
import { addOrganisation } from '../server/records/organisation/organisation'
import { companies } from '../server/seed/companies'
import { samplePhones } from '../server/seed/phones'

const searches = 51

/** What the first page of a search takes at a server with so many organisations more. */
async function measure(count: number) {
  const app = await createServer()
  transaction(() => {
    for (let n = 0; n < count; n++) {
      const [name, professionId, marketId, orgDesc] = companies[n % companies.length]!
      const place = { professionId, marketId, cityAreaId: '510100' }
      addOrganisation({ orgCode: `9${n}`, orgName: `${name}${n}分公司`, orgDesc, ...place })
    }
  })
  const { token } = startSession(findByPhone(samplePhones.person)!.userAccountNo)
  const ask: ProviderSearch = { keyword: '批发', professionId: '01', areaIds: ['510100'], marketIds: [] }
  const times: number[] = []
  while (times.length < searches) {
    const start = performance.now()
    const reply = await app.inject({
      method: 'POST',
      url: addressOf('serviceProvider/personalServiceProviderSort/searchServiceProvider'),
      headers: { authorization: `Bearer ${token}` },
      payload: { ...ask, findType: 'findAll', pageNo: 1, pageSize: 20 },
    })
    times.push(performance.now() - start)
    if (reply.json().code !== 1) throw new Error(reply.body)
  }
  await app.close()
  return Math.round(times.sort((a, b) => a - b)[searches >> 1]! * 100) / 100
}

/** Among 10,000 organisations, beside those of the sample data alone. */
export const providerSearch = {
  names: ['provider-search'],
  async run() {
    // Brings what the server checks calls by.
    await resolveConfig({}, 'build')
    const median = await measure(10_000)
    return [{ name: 'provider-search', median, unit: 'ms', baseline: await measure(0) }]
  },
}
