import type { CategoryCalls } from '@contract/category'
import type { Handlers } from '../call'
import {
  attrsOf,
  brandsOf,
  categoriesBelow,
  categoryNode,
  findCategories,
  specsOf,
} from '../records/common/category'
import { checkScope } from '../records/trade/goods/own-goods'
import { checkCategory } from '../records/trade/goods/publishing'
import { refuse } from '../refuse'

export const category: Handlers<CategoryCalls> = {
  'category/getFirstCategoryList': () => categoriesBelow(0),
  'category/getSecondCategoryList': ({ ask }) => categoriesBelow(ask.categoryId),
  'category/getThreeFourCategoryList'({ ask }) {
    const third = categoriesBelow(ask.categoryId)
    return [...third, ...third.flatMap(({ categoryId }) => categoriesBelow(categoryId))]
  },
  'category/queryFourCategoryList': ({ ask }) => findCategories(ask.keyword),
  'category/getCategory'({ ask }) {
    const found = categoryNode(ask.categoryId)
    if (!found) throw refuse('类目不存在')
    return found
  },
  'category/spec/getCategorySpec': ({ ask }) => specsOf(ask.categoryId),
  'category/getCategoryAttr': ({ ask }) => attrsOf(ask.categoryId),
  'category/getCategoryBrand': ({ ask }) => brandsOf(ask.categoryId),
  'mgr/org/auth-material/checkOrgAuthCategory'({ employee, ask }) {
    checkScope(employee, ask.categoryId)
    checkCategory(employee.orgCode, ask.categoryId)
  },
}
