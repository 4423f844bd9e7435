import type { GoodsCategory } from '@contract/storefront'
import { allOf } from '@rules/lists'
import { pick } from '@rules/pick'

type Names = string[] | { [name: string]: Names }

/** New ones go to the end of their row, for their numbers are kept with the goods. */
const names: Names = {
  食品饮料: {
    茶叶: ['绿茶', '红茶', '白茶', '乌龙茶'],
    冲饮滋补: ['蜂蜜', '咖啡', '麦片'],
    生鲜水果: ['柑橘', '苹果', '热带水果'],
  },
  家居日用: {
    茶具水具: ['茶杯', '茶壶', '保温杯'],
    家具灯饰: ['椅凳', '台灯', '绿植'],
    文具箱包: ['本册', '双肩包', '收纳盒'],
    五金工具: ['手动工具'],
  },
  数码服饰: { 数码配件: ['耳机', '移动电源', '数据线'], 服装: ['T恤', '工作服'] },
}

interface Category extends GoodsCategory {
  children: Category[]
}

/** The number of a category begins with that of the one above it. */
const nodes = (below: Names, above = 0): Category[] =>
  (Array.isArray(below) ? below : Object.keys(below)).map((categoryName, index) => {
    const categoryId = above * 100 + index + 1
    return {
      categoryId,
      categoryName,
      children: Array.isArray(below) ? [] : nodes(below[categoryName]!, categoryId),
    }
  })

/** What goods are sorted by, in three levels. */
export const categories = nodes(names)

export const aboveCategory = (categoryId: number) => Math.floor(categoryId / 100)

export const plainCategory = (category: GoodsCategory): GoodsCategory =>
  pick(category, 'categoryId', 'categoryName')

export const allCategories = allOf(categories)

/** Those with these numbers, in their usual order. */
export const categoriesOf = (numbers: number[]) =>
  allCategories.filter(({ categoryId }) => numbers.includes(categoryId)).map(plainCategory)
