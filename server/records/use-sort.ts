import type { OrgServiceUseSort } from '@contract/contacts'
import { refuse } from '../call'
import { collection } from '../database'
import { newNo } from '../random'
import type { Identity } from './identity'

/** A category of an identity's favourite service providers, or a search below one. */
interface UseSort extends Omit<OrgServiceUseSort, 'children'> {
  owner: string
  /** The category of a search. */
  pId: string
}

const sorts = collection<UseSort>('useSort', 'orgServiceUseSortId')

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

function ownSort({ identyCode }: Identity, orgServiceUseSortId: string) {
  const sort = sorts.get(orgServiceUseSortId)
  if (sort?.owner !== identyCode) throw refuse('该分类不存在')
  return sort
}

interface Given {
  sortName: string
  professionId?: string
  areaId?: string
  marketIds?: string
}

function checked({ sortName, professionId = '', areaId = '', marketIds = '' }: Given) {
  const name = sortName.trim()
  if (!name || name.length > 20) throw refuse('名称须为1至20个字')
  return { sortName: name, professionId, areaId, marketIds }
}

/** Adds a search below a category, or a category. */
export function addUseSort(identity: Identity, { pId = '', ...given }: Given & { pId?: string }) {
  if (pId && ownSort(identity, pId).nlevel !== 1) throw refuse('该分类不存在')
  sorts.add({
    orgServiceUseSortId: newNo(),
    owner: identity.identyCode,
    pId,
    nlevel: pId ? 2 : 1,
    toTop: 0,
    ...checked(given),
  })
}

export function changeUseSort(identity: Identity, orgServiceUseSortId: string, given: Given) {
  ownSort(identity, orgServiceUseSortId)
  sorts.change(orgServiceUseSortId, checked(given))
}

export function setOnTop(identity: Identity, orgServiceUseSortId: string, toTop: 0 | 1) {
  ownSort(identity, orgServiceUseSortId)
  sorts.change(orgServiceUseSortId, { toTop })
}

/** With a category its searches go. */
export function removeUseSort(identity: Identity, orgServiceUseSortId: string) {
  const { owner } = ownSort(identity, orgServiceUseSortId)
  for (const child of sorts.filter({ owner, pId: orgServiceUseSortId }))
    sorts.remove(child.orgServiceUseSortId)
  sorts.remove(orgServiceUseSortId)
}
