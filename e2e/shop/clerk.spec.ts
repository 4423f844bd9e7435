import { aid, call, expect, signIn, test } from '../harness'
import { seller } from './wizard'

test('a clerk with one right in one category touches the goods of that alone', async ({ page }) => {
  const { mainManager, employee, orgCode, orgShortName } = await aid(page, 'newOrganisation')
  await aid(page, 'sell', {
    orgCode,
    goods: [
      ['明前龙井', '绿茶', 'goods-01', 398, 398, 20],
      ['滇红金芽', '红茶', 'goods-13', 88, 88, 30],
    ],
  })
  const { orgEmployeeNo } = employee
  const ask = { orgEmployeeNo, orgBizType: 1 }
  const as = mainManager.phone
  await call(page, as, 'mgr/shop/shop-employee/addShopEmployee', { orgEmployeeNos: orgEmployeeNo }, orgCode)
  const [green, black] = await call(page, as, 'shopweb/org/category/listOrgCategory', {}, orgCode)
  let before = ''
  async function giveRightIn(category: typeof green) {
    const expData = { scope: 2, state: 1, categoryIds: String(category!.categoryId) }
    const permissionList = JSON.stringify([{ permissionId: 102, expData }])
    const saved = { ...ask, permissionList, before }
    await call(page, as, 'mgr/org/permission/saveOrgBizEmployeePermission', saved, orgCode)
    before = permissionList
  }
  await giveRightIn(green)

  await signIn(page, employee.phone)
  const { top, button, tap, back, chooseCategory } = seller(page)
  await page.goto('/')
  await tap('切换身份')
  await tap(new RegExp(orgShortName))
  await tap('展开菜单')
  await tap('店铺')
  await expect(button('店铺订单')).toBeHidden()
  await tap('商品管理')
  await expect(top.getByText('明前龙井')).toBeVisible()
  await expect(top.getByText('滇红金芽')).toBeHidden()
  // The open list follows the right.
  await giveRightIn(black)
  await expect(top.getByText('滇红金芽')).toBeVisible()
  await expect(top.getByText('明前龙井')).toBeHidden()
  await giveRightIn(green)
  await expect(top.getByText('明前龙井')).toBeVisible()
  await tap('下架')
  await expect(page.getByText('商品下架成功')).toBeVisible()
  await back()

  await tap('全部商品')
  await expect(top.getByRole('tab', { name: '全部 1' })).toBeVisible()
  await back()
  await tap('发布商品')
  await chooseCategory('红茶', '滇红')
  await expect(page.getByText('您没有该类目商品的权限')).toBeVisible()
  await chooseCategory('绿茶', '龙井')
  await expect(top.getByText('食品饮料->茶叶->绿茶->龙井')).toBeVisible()
})
