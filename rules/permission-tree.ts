import type { PermissionNode, ServiceScope } from '@contract/rights'
import { allOf } from './lists'
import { isSame } from './merge'

/** A right that holds everywhere. */
export const wholeShop: ServiceScope = { scope: 1, state: 1, categoryIds: '' }

/**
 * Ticks a right with those above and below it, or unticks it with those below. The first piece of a path is the root,
 * which is no right itself.
 */
export function selectPermission(tree: PermissionNode[], node: PermissionNode) {
  if (node.disabled) return
  const checked = !node.checked
  const above = checked ? node.nlevelMark.split('/').slice(2, -1).map(Number) : []
  for (const one of allOf(tree)) {
    const isBelow = one.nlevelMark.indexOf(`/${node.permissionId}/`, 1) > 0
    if (!isBelow && !above.includes(one.permissionId)) continue
    one.checked = checked
    if (one.permissionType === 2) one.expDataJson ??= { ...wholeShop }
  }
}

/**
 * The rights as others have set them by now, with all that somebody has changed in them since they were `found`. What is locked by
 * now stays as it is.
 */
export function withOwnChanges(now: PermissionNode[], mine: PermissionNode[], found: PermissionNode[]) {
  const [own, before] = [mine, found].map(
    (tree) => new Map(allOf(tree).map((node) => [node.permissionId, node])),
  )
  for (const node of allOf(now)) {
    const [changed, old] = [own!.get(node.permissionId), before!.get(node.permissionId)]
    if (!changed || !old || node.disabled) continue
    if (changed.checked !== old.checked) node.checked = changed.checked
    if (!isSame(changed.expDataJson, old.expDataJson)) node.expDataJson = changed.expDataJson
  }
  return now
}

/** Says where a right holds. */
export function setScope(tree: PermissionNode[], permissionId: number, scope: ServiceScope) {
  const node = allOf(tree).find((one) => one.permissionId === permissionId)
  if (node) node.expDataJson = scope
}

/** The ticked rights that may be changed, as they are saved: each with where it holds, if it has a scope. */
export function selectedPermissions(tree: PermissionNode[]) {
  const selected = allOf(tree)
    .filter(({ checked, disabled }) => checked && !disabled)
    .map(({ permissionId, permissionType, expDataJson }) => ({
      permissionId,
      expData: (permissionType !== 1 && expDataJson) || '',
    }))
  return selected.length ? JSON.stringify(selected) : ''
}
