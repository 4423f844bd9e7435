import type { PermissionNode } from '@contract/rights'
import { beforeEach, expect, test } from 'vitest'
import { selectedPermissions, selectPermission, withOwnChanges } from './permission-tree'

const node = (nlevelMark: string, more: Partial<PermissionNode> = {}): PermissionNode => ({
  permissionId: Number(nlevelMark.split('/').at(-2)),
  permissionName: '',
  permissionType: 1,
  nlevelMark,
  ...more,
})

let tree: PermissionNode[]
const nodes = (list = tree): PermissionNode[] => list.flatMap((one) => [one, ...nodes(one.children ?? [])])
const tap = (id: number) =>
  selectPermission(
    tree,
    nodes().find((one) => one.permissionId === id)!,
  )
const ticked = () => nodes().flatMap(({ checked, permissionId }) => (checked ? permissionId : []))

beforeEach(() => {
  tree = [
    node('/0/2/', {
      children: [
        node('/0/2/21/', { children: [node('/0/2/21/211/'), node('/0/2/21/212/', { disabled: true })] }),
        node('/0/2/22/', { permissionType: 2 }),
      ],
    }),
    node('/3/', { children: [node('/3/31/')] }),
  ]
})

test('a tick spreads up and down, taking it away only down', () => {
  tap(211)
  expect(ticked()).toEqual([2, 21, 211])
  tap(211)
  expect(ticked()).toEqual([2, 21])
  tap(21)
  expect(ticked()).toEqual([2])
  tap(21)
  expect(ticked()).toEqual([2, 21, 211, 212])
  tap(2)
  expect(ticked()).toEqual([])
})

test('the root of a path is never reached, a locked right by others only', () => {
  tap(3)
  tap(212)
  expect(ticked()).toEqual([])
  tap(31)
  expect(ticked()).toEqual([31])
})

test('saved is what is ticked and not locked, in the order of the tree, with its scope', () => {
  tap(2)
  expect(JSON.parse(selectedPermissions(tree))).toEqual([
    { permissionId: 2, expData: '' },
    { permissionId: 21, expData: '' },
    { permissionId: 211, expData: '' },
    { permissionId: 22, expData: { scope: 1, state: 1, categoryIds: '' } },
  ])
})

test('an own change holds beside those of others, but not in a right that is locked by now', () => {
  const found = structuredClone(tree)
  tap(31)
  const by = (disabled: boolean) => [node('/3/', { checked: true, children: [node('/3/31/', { disabled })] })]
  const ticks = [false, true].map(
    (locked) => withOwnChanges(by(locked), tree, found)[0]!.children![0]!.checked,
  )
  expect(ticks).toEqual([true, undefined])
})
