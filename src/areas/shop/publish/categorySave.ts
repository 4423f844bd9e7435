import type { GoodsCategory } from '@contract/category'
import { same } from '@rules/addresses'
import { pick } from '@rules/pick'
import { storage } from '@/platform/storage'

/** A category of the fourth level. */
export type SmallCategory = Pick<GoodsCategory, 'categoryId' | 'categoryName' | 'pId' | 'mergerName'>

interface RecentCategory extends SmallCategory {
  /** When it was last chosen, in seconds. */
  updateTime: number
}

const key = 'category_use_sort'

/** The categories in which the person has published goods from this phone, the latest first. */
export const categorySave = {
  getSaveCategroyUse: () => storage.get<RecentCategory[]>(key) || [],

  saveCategroyUse(category: SmallCategory) {
    const updateTime = Math.floor(Date.now() / 1000)
    const before = categorySave.getSaveCategroyUse()
    const isIt = ({ categoryId }: SmallCategory) => same(categoryId, category.categoryId)
    const list = before.some(isIt)
      ? before.map((one) => (isIt(one) ? { ...one, updateTime } : one))
      : [...before, { ...pick(category, 'categoryId', 'categoryName', 'pId', 'mergerName'), updateTime }]
    list.sort((one, other) => other.updateTime - one.updateTime)
    storage.set(key, list.length > 20 ? list.slice(0, 19) : list)
  },
}
