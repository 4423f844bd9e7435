import type { OrgPosition } from '@contract/members'
import { collection } from '../../database'
import { newNo } from '../../random'
import { refuse } from '../../refuse'
import { checkedText } from '../../texts'

interface Position extends OrgPosition {
  orgCode: string
  /** Positions are shown in the order of these numbers. */
  place: number
}

const positions = collection<Position>('position', 'orgPositionId')

export const positionNameOf = (orgPositionId: string) => positions.get(orgPositionId)?.positionName ?? ''

export const positionsOf = (orgCode: string) =>
  positions.filter({ orgCode }).sort((one, other) => one.place - other.place)

/** A position of the organisation; refuses every other. */
export function positionOf(orgCode: string, orgPositionId: string) {
  const position = positions.get(orgPositionId)
  if (position?.orgCode !== orgCode) throw refuse('该职位不存在')
  return position
}

function checkedName(orgCode: string, name: string, orgPositionId = '') {
  const positionName = checkedText(name, '职位名称', 20)
  if (!positionName) throw refuse('请输入职位')
  const other = positions.find({ orgCode, positionName })
  if (other && other.orgPositionId !== orgPositionId) throw refuse('该职位已存在')
  return positionName
}

export const addPosition = (orgCode: string, name: string) =>
  positions.add({
    orgPositionId: newNo(),
    positionName: checkedName(orgCode, name),
    orgCode,
    place: (positionsOf(orgCode).at(-1)?.place ?? 0) + 1,
  })

export const renamePosition = ({ orgCode, orgPositionId }: Readonly<Position>, name: string) =>
  positions.change(orgPositionId, { positionName: checkedName(orgCode, name, orgPositionId) })

export const removePosition = ({ orgPositionId }: Readonly<Position>) => positions.remove(orgPositionId)

/** Lets a position change places with the one before it (-1) or after it (1). */
export function movePosition({ orgCode, orgPositionId, place }: Readonly<Position>, by: -1 | 1) {
  const all = positionsOf(orgCode)
  const other = all[all.findIndex((position) => position.orgPositionId === orgPositionId) + by]
  if (!other) throw refuse('职位已在最前或最后')
  positions.change(orgPositionId, { place: other.place })
  positions.change(other.orgPositionId, { place })
}
