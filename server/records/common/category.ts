import type {
  CategoryAttr,
  CategoryBrand,
  CategoryName,
  CategorySpec,
  GoodsCategory,
} from '@contract/category'
import { allOf } from '@rules/lists'
import { pick } from '@rules/pick'
import { letterOf } from '../../letters'
import { attrs, branded, brands, names, regulated, specs } from './category-table'

interface Category extends GoodsCategory {
  children: Category[]
}

/** The number of a category begins with that of the one above it. */
const nodes = (below: typeof names, above?: Category): Category[] =>
  (Array.isArray(below) ? below : Object.keys(below)).map((categoryName, index) => {
    const path = above ? [...above.mergerName.split(','), categoryName] : [categoryName]
    const category: Category = {
      categoryId: (above?.categoryId ?? 0) * 100 + index + 1,
      categoryName,
      pId: above?.categoryId ?? 0,
      nlevel: path.length as 1,
      mergerName: path.join(),
      categoryNameHighLight: '',
      categorySpec: path.some((name) => specs[name]) ? 1 : 0,
      chooseBrand: path.some((name) => branded.includes(name)) ? 1 : 0,
      children: [],
    }
    if (!Array.isArray(below)) category.children = nodes(below[categoryName]!, category)
    return category
  })

/** What goods are sorted by, in four levels. Goods belong to the fourth, supply is opened by the second. */
export const categories = nodes(names)

export const aboveCategory = (categoryId: number) => Math.floor(categoryId / 100)

export const plainCategory = (category: CategoryName): CategoryName =>
  pick(category, 'categoryId', 'categoryName')

export const allCategories = allOf(categories)
const byId = new Map(allCategories.map((category) => [category.categoryId, category]))

/** Those of the third level, by which goods are counted and rights are given. */
export const goodsCategories = allCategories.filter(({ nlevel }) => nlevel === 3).map(plainCategory)

/** Those with these numbers, in their usual order. */
export const categoriesOf = (numbers: readonly number[]) =>
  allCategories.filter(({ categoryId }) => numbers.includes(categoryId)).map(plainCategory)

export const categoryWith = (categoryId: number) => byId.get(categoryId)

const shown = ({ children: _, ...category }: Category): GoodsCategory => category

export function categoryNode(categoryId: number) {
  const found = categoryWith(categoryId)
  return found && shown(found)
}

export const categoriesBelow = (pId: number) => allCategories.filter((one) => one.pId === pId).map(shown)

/** What a table holds for a category and all above it. */
function inherited<Entry>(table: Record<string, Entry[]>, categoryId: number) {
  const path = categoryWith(categoryId)?.mergerName.split(',') ?? []
  return path.flatMap((name) => table[name] ?? [])
}

export const attrsOf = (categoryId: number): CategoryAttr[] =>
  [...new Map(inherited(attrs, categoryId).map((attr) => [attr.name, attr])).values()].map(
    ({ name, type, required, unit, tip, options = [] }, index) => ({
      dynamicAttrId: index + 1,
      attrName: name,
      attrType: type,
      textDataType: unit ? 2 : 1,
      dataTip: unit ?? tip ?? '',
      forceInput: required ? 1 : 0,
      attrSelect: options.join(),
      defaultValue: '',
      rankNum: index,
    }),
  )

export const specsOf = (categoryId: number): CategorySpec[] =>
  inherited(specs, categoryId).map(([specName, ...selectValues], index) => ({
    categorySpecId: index + 1,
    specName,
    source: 2,
    specValues: [],
    selectValues,
  }))

export const brandsOf = (categoryId: number): CategoryBrand[] =>
  inherited(brands, categoryId).map((brandCnName, index) => ({ brandId: index + 1, brandCnName }))

/** The category, or the one above it, in which only qualified organisations may sell. */
export const regulatedBy = (categoryId: number) =>
  categoryWith(categoryId)
    ?.mergerName.split(',')
    .find((name) => regulated.includes(name))

const lettersOf = (name: string) => [...name].map(letterOf).join('').toLowerCase()

/** Goods' categories whose names hold the words, or whose pinyin begins with these letters. */
export function findCategories(keyword: string): GoodsCategory[] {
  const words = keyword.trim().toLowerCase()
  if (!words) return []
  return allCategories
    .filter(({ nlevel }) => nlevel === 4)
    .flatMap((category) => {
      const { categoryName } = category
      const start = categoryName.toLowerCase().indexOf(words)
      if (start < 0 && !lettersOf(categoryName).startsWith(words)) return []
      const [from, to] = start < 0 ? [0, words.length] : [start, start + words.length]
      const found = categoryName.slice(from, to)
      const categoryNameHighLight = `${categoryName.slice(0, from)}<em>${found}</em>${categoryName.slice(to)}`
      return { ...shown(category), categoryNameHighLight }
    })
}
