import type { Flag, Nothing } from './calls'

export interface CategoryName {
  categoryId: number
  categoryName: string
}

/** One of the platform's categories of goods, in four levels. Goods belong to one of the fourth. */
export interface GoodsCategory extends CategoryName {
  /** The one above; 0 on top. */
  pId: number
  nlevel: 1 | 2 | 3 | 4
  /** The names from the top down to this one, joined with ",". */
  mergerName: string
  /** What a search has found of the name, marked with `em`; empty outside searches. */
  categoryNameHighLight: string
  /** 1 where goods differ by specs that are given. */
  categorySpec: Flag
  /** 1 where the brand should be told. */
  chooseBrand: Flag
}

/** What is asked about the goods of a category. */
export interface CategoryAttr {
  dynamicAttrId: number
  attrName: string
  /** 1 a text, 2 a text or one of some, 3 one of some, 4 a date, 5 a region. */
  attrType: 1 | 2 | 3 | 4 | 5
  /** 2 for a number. */
  textDataType: 1 | 2
  /** The unit, or how to fill it in. */
  dataTip: string
  /** 1 must be filled in. */
  forceInput: Flag
  /** What there is to choose from, joined with ",". */
  attrSelect: string
  defaultValue: string
  rankNum: number
}

/** A spec that all goods of a category have, with values to choose from. */
export interface CategorySpec {
  categorySpecId: number
  specName: string
  source: 2
  specValues: []
  selectValues: string[]
}

export interface CategoryBrand {
  brandId: number
  brandCnName: string
}

type OneCategory = Pick<CategoryName, 'categoryId'>

export interface CategoryCalls {
  'category/getFirstCategoryList': { ask: Nothing; data: GoodsCategory[] }
  'category/getSecondCategoryList': { ask: OneCategory; data: GoodsCategory[] }
  /** Both levels below one of the second, in one list. */
  'category/getThreeFourCategoryList': { ask: OneCategory; data: GoodsCategory[] }
  /** Those of the fourth level, by their names or the first letters of their pinyin. */
  'category/queryFourCategoryList': { ask: { keyword: string }; data: GoodsCategory[] }
  'category/getCategory': { ask: OneCategory; data: GoodsCategory }
  'category/spec/getCategorySpec': { ask: OneCategory; data: CategorySpec[] }
  'category/getCategoryAttr': { ask: OneCategory; data: CategoryAttr[] }
  'category/getCategoryBrand': { ask: OneCategory; data: CategoryBrand[] }
  /** Fails with the code 2 where the organisation is not qualified to sell. */
  'mgr/org/auth-material/checkOrgAuthCategory': { ask: OneCategory & { orgCode: string }; data: null }
}
