import type { AsSeen } from '@contract/calls'
import type { OrgServiceUseSort } from '@contract/contacts'
import type { ListedSearch } from '@contract/providers'
import { idsIn } from '@rules/lists'
import { pick } from '@rules/pick'
import { passes } from '@rules/search'
import { collection } from '../../database'
import { newNo } from '../../random'
import { command, tellChange } from '../../reach'
import { refuse } from '../../refuse'
import { checkSeen, signOf } from '../../seen'
import { requiredText } from '../../texts'
import { findMarket, professionName } from '../common/profession'
import { ownerOf, type Identity } from '../identity/identity'

/** A category of an identity's favourite service providers, or a search below one. */
interface UseSort extends Omit<OrgServiceUseSort, 'children'> {
  owner: string
  /** The category of a search. */
  pId: string
}

const sorts = collection<UseSort>('useSort', 'orgServiceUseSortId')

/** The person's other phones show them all together, and category by category. */
function sortsChanged(identity: Identity) {
  const { identyType, orgCode } = identity
  const owner = ownerOf(identity)
  command(owner, 'refreshContacts', { types: ['REFRESH_IDENTY_SERVICE_SORTS'], identyType, orgCode })
  tellChange('savedSearch', undefined, [owner])
}

/** What is on top comes first. */
const childrenOf = (owner: string, pId: string): OrgServiceUseSort[] =>
  sorts
    .filter({ owner, pId })
    .sort((a, b) => b.toTop - a.toTop)
    .map(({ owner: _, pId: __, ...sort }) => ({
      ...sort,
      children: sort.nlevel === 1 ? childrenOf(owner, sort.orgServiceUseSortId) : [],
    }))

export const useSortsOf = ({ identyCode }: Identity) => childrenOf(identyCode, '')

/** The searches of a category whose words hold the keyword. */
export const searchesOf = ({ identyCode }: Identity, pId: string, keyword: string): ListedSearch[] =>
  (pId ? childrenOf(identyCode, pId) : [])
    .filter(({ sortName }) => passes(sortName, keyword))
    .map((search) => ({
      ...search,
      professionName: professionName(search.professionId),
      marketNames: idsIn(search.marketIds)
        .map((id) => findMarket(id)?.marketName ?? '')
        .join(),
    }))

function ownSort({ identyCode }: Identity, orgServiceUseSortId: string) {
  const sort = sorts.get(orgServiceUseSortId)
  if (sort?.owner !== identyCode) throw refuse('该分类不存在')
  return sort
}

const searchIn = (sort: Readonly<UseSort>) => pick(sort, 'sortName', 'professionId', 'areaId', 'marketIds')

/** What a search looks for. */
export function savedSearch(identity: Identity, orgServiceUseSortId: string) {
  const search = searchIn(ownSort(identity, orgServiceUseSortId))
  return { ...search, ...signOf(search) }
}

interface Given {
  sortName: string
  professionId?: string
  areaId?: string
  marketIds?: string
}

const checked = ({ sortName, professionId = '', areaId = '', marketIds = '' }: Given) => ({
  sortName: requiredText(sortName, '名称', 20),
  professionId,
  areaId,
  marketIds,
})

/** No two categories have the same name. */
function checkCategory({ identyCode: owner }: Identity, { sortName }: Given, orgServiceUseSortId = '') {
  const other = sorts.find({ owner, pId: '', sortName: sortName.trim() })
  if (other && other.orgServiceUseSortId !== orgServiceUseSortId) throw refuse('该分类已存在')
}

/** Adds a search below a category, or a category. */
export function addUseSort(identity: Identity, { pId = '', ...given }: Given & { pId?: string }) {
  if (pId && ownSort(identity, pId).nlevel !== 1) throw refuse('该分类不存在')
  if (!pId) checkCategory(identity, given)
  sorts.add({
    orgServiceUseSortId: newNo(),
    owner: identity.identyCode,
    pId,
    nlevel: pId ? 2 : 1,
    toTop: 0,
    ...checked(given),
  })
  sortsChanged(identity)
}

/** What is not given stays as it was. */
export function changeUseSort(identity: Identity, orgServiceUseSortId: string, given: Given & AsSeen) {
  const sort = ownSort(identity, orgServiceUseSortId)
  checkSeen(searchIn(sort), given)
  if (sort.nlevel === 1) checkCategory(identity, given, orgServiceUseSortId)
  sorts.change(orgServiceUseSortId, checked({ ...sort, ...given }))
  sortsChanged(identity)
}

export function setOnTop(identity: Identity, orgServiceUseSortId: string, toTop: 0 | 1) {
  ownSort(identity, orgServiceUseSortId)
  sorts.change(orgServiceUseSortId, { toTop })
  sortsChanged(identity)
}

/** With a category its searches go. */
export function removeUseSort(identity: Identity, orgServiceUseSortId: string) {
  const { owner } = ownSort(identity, orgServiceUseSortId)
  for (const child of sorts.filter({ owner, pId: orgServiceUseSortId }))
    sorts.remove(child.orgServiceUseSortId)
  sorts.remove(orgServiceUseSortId)
  sortsChanged(identity)
}
