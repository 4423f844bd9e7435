import type { PageAsk, PageData } from '@contract/calls'
import type { OwnProviderMatch, ProviderSearch, ServiceProviderMatch } from '@contract/providers'
import { pick } from '@rules/pick'
import { schema, sql } from '../../database'
import { pageOf } from '../../page'
import { isAnyTrade } from '../common/profession'
import { contactOf, customerCodeOf, providersOf, services } from '../contacts/customer'
import { asEmployee, identityOf, type Identity } from '../identity/identity'
import { employees } from '../organisation/employee'
import { receptionOf } from '../organisation/employee-business'
import { business, isOpen, organisations, type Organisation } from '../organisation/organisation'
import { sellersOf } from '../trade/goods/goods-index'
import { isOne, mayAdd } from './relation'
import { providerRow } from './relation-books'

const words = ['orgName', 'professionName', 'professionDesc', 'orgDesc']
const text = `lower(${words.map((name) => `(body ->> '${name}')`).join(" || ' ' || ")})`
const [profession, city, market] = ['professionId', 'cityAreaId', 'marketId'].map(
  (name) => `body ->> '${name}'`,
)
// All that a search looks at stands in the index: no record is read but those of the page.
schema(`CREATE INDEX IF NOT EXISTS organisationSearch ON organisation (${[profession, city, market, text]})`)

/** The SQL that finds the organisations of a search, with its values; `among` names the only ones that count. */
function condition({ keyword, professionId, areaIds, marketIds }: ProviderSearch, among?: string[]) {
  const conditions: [sql: string, ...values: string[]][] = []
  const oneOf = (field: string, values: string[]) =>
    conditions.push([`${field} IN (SELECT value FROM json_each(?))`, JSON.stringify(values)])
  if (among) oneOf('id', among)
  // The ids of its branches begin with that of a trade.
  if (!isAnyTrade(professionId))
    conditions.push([`${profession} BETWEEN ? AND ?`, professionId, `${professionId}~`])
  if (areaIds.length) oneOf(city!, areaIds)
  if (marketIds.length) oneOf(market!, marketIds)
  const sought = keyword.trim()
  if (sought)
    conditions.push([
      `(instr(${text}, lower(?)) OR seq IN (
        SELECT seq FROM organisation WHERE id IN (SELECT value FROM json_each(?))))`,
      sought,
      JSON.stringify(sellersOf(sought)),
    ])
  const where = ['WHERE true', ...conditions.map(([sql]) => sql)].join(' AND ')
  return [where, ...conditions.flatMap(([, ...values]) => values)] as const
}

/** An organisation as somebody sees it who may want its services. */
function match(mine: Identity, organisation: Readonly<Organisation>): ServiceProviderMatch {
  const { orgCode } = organisation
  const service = services.find({ orgCode, customerCode: customerCodeOf(mine) })
  const mainManager = employees.find({ orgCode, mainManager: 1 })
  const contact = service ? employees.get(contactOf(service)) : mainManager
  // Nobody writes to themselves.
  const isOther = ({ orgEmployeeNo }: { orgEmployeeNo: string }) => !isOne(mine, identityOf(2, orgEmployeeNo))
  return {
    ...pick(organisation, 'orgCode', 'orgName', 'orgLogo', 'orgDesc', 'mergerName', 'marketName'),
    orgServiceId: service?.serviceId ?? '',
    quickShowSell: isOpen(organisation, business.quick),
    showAdd: !!mainManager && mayAdd(mine, asEmployee(mainManager)).serviceProvider,
    customerManagerCode: contact?.orgEmployeeNo ?? '',
    mainManagerEmpNo: mainManager?.orgEmployeeNo ?? '',
    employeeImUserId: contact && isOther(contact) ? contact.imUserId : '',
    orgReceptionList: receptionOf(orgCode).filter(isOther),
  }
}

/** A page of the organisations that fit, or of the identity's own providers among them. */
export function findProviders(
  mine: Identity,
  search: ProviderSearch & Partial<PageAsk> & { findType?: 'findAll' | 'findMine' },
): PageData<ServiceProviderMatch> {
  const among = search.findType === 'findMine' ? providersOf(mine).map(({ orgCode }) => orgCode) : undefined
  const [where, ...values] = condition(search, among)
  return pageOf(
    search,
    () => sql<{ count: number }>(`SELECT count(*) AS count FROM organisation ${where}`, ...values)[0]!.count,
    (limit, skip) =>
      organisations
        .select(
          `WHERE seq IN (SELECT seq FROM organisation ${where} ORDER BY seq LIMIT ? OFFSET ?) ORDER BY seq`,
          ...values,
          limit,
          skip,
        )
        .map((organisation) => match(mine, organisation)),
  )
}

/** All of the identity's own providers that fit. */
export function findOwnProviders(mine: Identity, search: ProviderSearch): OwnProviderMatch[] {
  const own = providersOf(mine)
  const [where, ...values] = condition(
    search,
    own.map(({ orgCode }) => orgCode),
  )
  const fitting = new Set(
    sql<{ id: string }>(`SELECT id FROM organisation ${where}`, ...values).map(({ id }) => id),
  )
  return own
    .filter(({ orgCode }) => fitting.has(orgCode))
    .map((service) => {
      const { employeeImUserId: customerManagerImUserId, ...row } = providerRow(service, mine.identyCode)
      return { ...row, customerManagerImUserId }
    })
}
