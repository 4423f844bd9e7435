import { right, type PermissionNode, type ServiceScope } from '@contract/rights'
import { hasRights } from '@rules/businesses'
import { allOf } from '@rules/lists'
import { wholeShop } from '@rules/permission-tree'
import { refuse } from '../../refuse'
import { changeEmployee, type Employee } from './employee'
import { business } from './organisation'

interface Right {
  permissionId: number
  permissionName: string
  /** 2 for a right that holds for a part of the shop only, if its scope says so. */
  permissionType?: 1 | 2
  children?: Right[]
}

const entry = (permissionId: number, permissionName: string): Right => ({ permissionId, permissionName })
const group = (permissionId: number, permissionName: string, ...children: Right[]): Right => ({
  permissionId,
  permissionName,
  children,
})

/** The rights that an employee can have in each business; what they open says `role.ts`. */
const rightsIn: Record<number, Right[]> = {
  [business.shop]: [
    group(
      101,
      '商品',
      { ...entry(right.shop.goods, '商品管理'), permissionType: 2 },
      entry(right.shop.categories, '店铺分类'),
      entry(right.shop.featured, '店铺精选'),
      entry(right.shop.promotions, '店铺推荐与活动'),
    ),
    group(
      111,
      '订单',
      entry(right.shop.orders, '店铺订单'),
      entry(right.shop.refunds, '退款/售后'),
      entry(right.shop.madeOrders, '商家制单'),
    ),
    group(121, '客服', { ...entry(right.shop.service, '商品客服'), permissionType: 2 }),
  ],
  [business.purchase]: [
    group(
      301,
      '采购',
      entry(right.purchase.orders, '采购订单'),
      entry(right.purchase.refunds, '采购售后'),
      entry(right.purchase.sourcing, '找货源'),
      entry(right.purchase.cart, '采购单'),
    ),
  ],
  [business.quick]: [
    group(
      701,
      '交易',
      entry(right.quick.orders, '交易订单'),
      entry(right.quick.refunds, '交易售后'),
      entry(right.quick.offers, '销售开单'),
      entry(right.quick.goods, '商品管理'),
    ),
  ],
}

const idsIn = (type: number) => allOf(rightsIn[type] ?? []).map(({ permissionId }) => String(permissionId))

/** Whether somebody who runs nothing can do nothing in a business, for want of a right. */
export const lacksRights = ({ permissionIdList }: Readonly<Employee>, type: number) =>
  hasRights(type) && !idsIn(type).some((id) => permissionIdList.includes(id))

/**
 * The rights in a business with those that an employee has; the first piece of each path is the root. Who `hasAll` keeps them, in
 * the whole shop.
 */
export function permissionTree(
  { permissionIdList, permissionScopes }: Readonly<Employee>,
  type: number,
  hasAll: boolean,
): PermissionNode[] {
  const nodesOf = (rights: Right[], path: string): PermissionNode[] =>
    rights.map(({ permissionId, permissionName, permissionType: own = 1, children = [] }) => {
      const nlevelMark = `${path}${permissionId}/`
      const permissionType = hasAll ? 1 : own
      return {
        permissionId,
        permissionName,
        permissionType,
        nlevelMark,
        checked: hasAll || permissionIdList.includes(String(permissionId)),
        disabled: hasAll,
        set: permissionType === 2,
        children: nodesOf(children, nlevelMark),
        ...(permissionType === 2 && { expDataJson: permissionScopes[permissionId] ?? wholeShop }),
      }
    })
  return nodesOf(rightsIn[type] ?? [], '/0/')
}

const isScope = (value: unknown): value is ServiceScope => {
  const { scope, state, categoryIds } = (value || {}) as Partial<ServiceScope>
  return (
    [1, 2].includes(scope!) && [0, 1].includes(state!) && /^(\d+(,\d+)*)?$/.test(String(categoryIds ?? '-'))
  )
}

/** Gives an employee exactly these rights in a business; those in others stay. */
export function grant(
  { orgEmployeeNo, permissionIdList, permissionScopes }: Readonly<Employee>,
  type: number,
  granted: { permissionId: number; expData?: unknown }[],
) {
  const ids = idsIn(type)
  const chosen = granted.map(({ permissionId }) => String(permissionId))
  if (!chosen.every((id) => ids.includes(id))) throw refuse('权限不存在')
  const scopes = granted.flatMap(({ permissionId, expData }) =>
    isScope(expData) ? [[String(permissionId), expData] as const] : [],
  )
  changeEmployee(orgEmployeeNo, {
    permissionIdList: [...permissionIdList.filter((id) => !ids.includes(id)), ...chosen],
    permissionScopes: {
      ...Object.fromEntries(Object.entries(permissionScopes).filter(([id]) => !ids.includes(id))),
      ...Object.fromEntries(scopes),
    },
  })
}
