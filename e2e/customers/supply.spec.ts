import { aid, call, cutOff, expect, loseAnswer, openPage, signIn, test } from '../harness'

test('a supply manager opens categories to a customer, who then sees their goods', async ({ page, top }) => {
  const [seller, buyer] = [await aid(page, 'newOrganisation'), await aid(page, 'newOrganisation')]
  await aid(page, 'offer', {
    orgCode: seller.orgCode,
    goods: [
      ['明前龙井', '绿茶', 'goods-01', 158.5, 298, 20],
      ['雨前龙井', '绿茶', 'goods-01', 88, 88, 9],
      ['滇红金芽', '红茶', 'goods-13', 45.9, 45.9, 0],
      ['骨瓷茶杯', '茶杯', 'goods-02', 36, 36, 5],
      ['布艺餐椅', '椅凳', 'goods-03', 219, 259, 64],
      ['洋槐蜂蜜', '蜂蜜', 'goods-04', 58, 58, 7],
    ],
  })
  await aid(page, 'serve', {
    orgEmployeeNo: seller.employee.orgEmployeeNo,
    buyerNo: buyer.mainManager.orgEmployeeNo,
  })
  const button = (name: string | RegExp) => top.getByRole('button', { name })
  const supplyGoods = '/pages/mgr/org/service-manage/service-info/supply/supply-goods'
  const openGoods = async () => {
    await signIn(page, buyer.employee.phone)
    await openPage(page, `${supplyGoods}?orgCode=${seller.orgCode}&myOrgCode=${buyer.orgCode}`)
  }
  await openGoods()
  await expect(top.getByText('供应：0')).toBeVisible()
  await expect(top.getByText('暂时没有供应商品！')).toBeVisible()

  await signIn(page, seller.supplyManager.phone)
  await openPage(page, `/pages/mgr/supply/supply_workbench?orgCode=${seller.orgCode}`)
  await button(/^客户管理/).tap()
  await expect(button(`${buyer.orgName}的操作`)).toBeHidden()
  await button(buyer.orgName).tap()
  const supply = top.getByRole('switch', { name: '开通供应' })
  await cutOff(page, 'updateSupplySetting', 2)
  await supply.tap()
  await expect(page.getByText('操作失败，请检查网络')).toBeVisible()
  await expect(supply).not.toBeChecked()
  await supply.tap()
  await expect(supply).toBeChecked()
  await button(/供应类目.*0 类/).tap()

  const chip = (name: string) => top.getByRole('button', { name, exact: true })
  await button('食品饮料').tap()
  await button('家居日用').tap()
  await chip('全选').last().tap()
  await expect(chip('家具灯饰')).toHaveAttribute('aria-pressed', 'true')
  await chip('家具灯饰').tap()
  await expect(chip('取消全选')).toBeVisible()
  await chip('茶叶').tap()
  await chip('冲饮滋补').tap()
  const { shopManager, orgCode } = seller
  async function shelve(goodsName: string, state: 0 | 1) {
    const named = { pageNo: 1, pageSize: 9, goodsName, state: '', orderType: '', salesOver: '' } as const
    const { records } = await call(page, shopManager.phone, 'mgr/shop/goods/pageShopGoods', named, orgCode)
    const { goodsCode } = records[0]!
    await call(page, shopManager.phone, 'mgr/shop/goods/updateState', { goodsCode, state }, orgCode)
  }
  // Meanwhile the shop takes the last goods of a category off the shelf: the others are set all the same.
  await shelve('蜂蜜', 0)
  await expect(chip('冲饮滋补')).toBeHidden()
  // Whoever has had no answer taps again, and reads that they are set.
  await loseAnswer(page, 'updateSupplySorts')
  const readAnew = page.waitForResponse(/listSupplySorts$/)
  await button('确认').tap()
  await expect(page.getByText('操作失败，请检查网络')).toBeVisible()
  await readAnew
  await button('确认').tap()
  await expect(page.getByText('设置成功')).toBeVisible()
  await expect(chip('茶叶')).toBeHidden()
  await page.goBack()
  await expect(button(/供应类目.*2 类/)).toBeVisible()

  // What the shop puts on its shelf is from then on for its staff alone.
  await openPage(page, `/pages/mgr/supply/supply_workbench?orgCode=${orgCode}&shopCode=${seller.shopCode}`)
  await expect(button(/^发布商品/)).toContainText('只有您供应的客户能看到')
  await button('商品管理').tap()
  await button('编辑').first().tap()
  await expect(top.getByText('布艺餐椅')).toBeVisible()
  await shelve('布艺餐椅', 1)
  await expect(top.getByText('该商品已归店铺管理')).toBeVisible()
  await page.goBack()
  await expect(top.getByText('骨瓷茶杯')).toBeVisible()
  await expect(top.getByText('布艺餐椅')).toBeHidden()

  await openGoods()
  await expect(top.getByText('供应：4')).toBeVisible()
  const goods = (name: string) => button(new RegExp(name))
  await expect(goods('明前龙井')).toContainText('¥158.5-298')
  await top.getByRole('tab', { name: '红茶(1)' }).tap()
  await expect(goods('滇红金芽')).toContainText('已售罄')
  await expect(goods('明前龙井')).toBeHidden()
  await goods('滇红金芽').tap()
  await expect(page).toHaveURL(
    new RegExp(`supply_goods_detail\\?orgCode=${buyer.orgCode}&supplyGoodsCode=\\d+$`),
  )
})
