import { collection } from '../../database'

/** A category in which an organisation's shop sells. */
interface OrgCategory {
  categoryId: number
  categoryName: string
  orgCode: string
}

export const orgCategories = collection<OrgCategory>('orgCategory', 'categoryId')
