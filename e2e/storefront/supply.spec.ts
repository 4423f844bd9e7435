import { aid, call, expect, openPage, signIn, test } from '../harness'

test('a buyer goes from the workbench through a supplier into the purchase list', async ({ page, top }) => {
  const [seller, buyer] = [await aid(page, 'newOrganisation'), await aid(page, 'newOrganisation')]
  await aid(page, 'offer', {
    orgCode: seller.orgCode,
    goods: [
      ['明前龙井', '绿茶', 'goods-01', 9.9, 29.9, 20],
      ['雨前龙井', '绿茶', 'goods-01', 10, 10, 2],
      ['滇红金芽', '红茶', 'goods-13', 45.9, 45.9, 0],
    ],
  })
  const { orgEmployeeNo } = seller.employee
  const buyerNo = buyer.mainManager.orgEmployeeNo
  const { serviceId } = await aid(page, 'serve', { orgEmployeeNo, buyerNo })
  await aid(page, 'supply', { serviceId })
  const button = (name: string | RegExp) => top.getByRole('button', { name })

  // Who may not buy for the organisation looks at the goods alone.
  await signIn(page, buyer.employee.phone)
  await openPage(page, `/pages/open/supply/supply_index?orgCode=${seller.orgCode}&myOrgCode=${buyer.orgCode}`)
  await button(/明前龙井/).tap()
  await expect(button('供应')).toBeVisible()
  await expect(button('采购单')).toBeHidden()

  await signIn(page, buyer.purchaseManager.phone)
  const workbench = `/pages/mgr/purchase/purchase_workbench?orgCode=${buyer.orgCode}`
  await openPage(page, workbench)
  await button('找货源').tap()
  await expect(button(/明前龙井/)).toBeHidden()
  await button(seller.orgName).tap()
  await top.getByRole('textbox').fill('明前')
  await top.getByRole('textbox').press('Enter')
  await expect(button(/滇红金芽/)).toBeHidden()
  await button(/明前龙井/).tap()

  // The one that is on the list already, and one of which there are fewer.
  const add = async (times: number) => {
    await button('加入采购单').tap()
    await button('标准装').tap()
    for (let time = 1; time < times; time++) await top.getByRole('button', { name: '增加' }).tap()
    await button('加入采购单').last().tap()
  }
  await add(3)
  await expect(page.getByText('加入采购单成功')).toBeVisible()
  await button('供应').tap()
  await expect(top.getByText('供应：3')).toBeVisible()
  await button(/雨前龙井/).tap()
  await add(3)
  await expect(page.getByText('库存不足，最多可购买2件')).toBeVisible()
  await top.getByRole('button', { name: '减少' }).tap()
  await button('加入采购单').last().tap()
  await expect(page.getByText('加入采购单成功')).toBeVisible()

  await button('采购单').first().tap()
  await expect(top.getByText('采购单(2)')).toBeVisible()
  await openPage(page, workbench)
  await button('采购单').tap()
  await button('绿茶(2)').tap()
  await top.getByRole('checkbox', { name: '全选' }).tap()
  await expect(top.getByText('合计：¥49.7')).toBeVisible()
  await button('确认采购').tap()
  await expect(top.getByPlaceholder('说点什么')).toHaveValue(
    /明前龙井 标准装 × 3\n雨前龙井 标准装 × 2$|雨前龙井 标准装 × 2\n明前龙井 标准装 × 3$/,
  )
  // Whoever corrects the list finds the new one there alone.
  await page.goBack()
  await top.getByRole('checkbox', { name: '全选' }).tap()
  await top.getByRole('checkbox', { name: /明前龙井/ }).tap()
  await button('确认采购').tap()
  await expect(top.getByPlaceholder('说点什么')).toHaveValue('您好，我想采购：\n明前龙井 标准装 × 3')
  await page.goBack()

  // What is not supplied any more can only be taken off the list.
  const closed = { customerType: 2, customerCode: buyer.orgCode, supplyState: 0 } as const
  const setting = 'mgr/org/org-customer-category/updateSupplySetting'
  await call(page, seller.mainManager.phone, setting, closed, seller.orgCode)
  await expect(top.getByText('已下架')).toHaveCount(2)
  await expect(top.getByRole('checkbox', { name: '全选' })).not.toBeChecked()
  await button('编辑').tap()
  await top.getByRole('checkbox', { name: '绿茶' }).tap()
  await button('删除').tap()
  await button('确认').tap()
  await expect(top.getByText('采购单是空的!')).toBeVisible()
})

test('buyers see in their open lists what a supplier closes, and what it costs now', async ({
  page,
  top,
}) => {
  const [seller, buyer] = [await aid(page, 'newOrganisation'), await aid(page, 'newOrganisation')]
  await aid(page, 'offer', {
    orgCode: seller.orgCode,
    goods: [
      ['明前龙井', '绿茶', 'goods-01', 9.9, 9.9, 20],
      ['青瓷盖碗', '茶杯', 'goods-02', 36, 36, 5],
    ],
  })
  const buyerNo = buyer.mainManager.orgEmployeeNo
  const { serviceId } = await aid(page, 'serve', { orgEmployeeNo: seller.employee.orgEmployeeNo, buyerNo })
  await aid(page, 'supply', { serviceId })
  const company = { customerType: 2, customerCode: buyer.orgCode } as const
  const { phone } = seller.mainManager

  await signIn(page, buyer.purchaseManager.phone)
  await openPage(page, `/pages/open/supply/supply_index?orgCode=${seller.orgCode}&myOrgCode=${buyer.orgCode}`)
  await top.getByRole('tab', { name: '茶杯(1)' }).tap()
  await expect(top.getByText('青瓷盖碗')).toBeVisible()
  const closed = { ...company, addSorts: [], delSorts: [201] }
  await call(page, phone, 'mgr/org/org-customer-category/updateSupplySorts', closed, seller.orgCode)
  await expect(top.getByText('明前龙井')).toBeVisible()

  await openPage(page, `/pages/mgr/purchase/search_supply_goods?orgCode=${buyer.orgCode}`)
  await top.getByRole('button', { name: seller.orgName }).tap()
  await expect(top.getByText('¥9.9')).toBeVisible()
  // What is being typed is not searched for yet.
  await top.getByRole('textbox').fill('青瓷')
  const asked = { pageNo: 1, pageSize: 9, orderType: 0, keyword: '', indentityType: 2 } as const
  const search = { ...asked, indentityCode: buyer.orgCode }
  const supplied = 'supply/goods/search/searchSupplyGoodsList'
  const { supplyGoodsCode } = (await call(page, buyer.purchaseManager.phone, supplied, search)).records[0]!
  const goods = { goodsCode: supplyGoodsCode }
  const { goodsSkus, seen } = await call(page, phone, 'mgr/shop/goods/getGoodsDetail', goods, seller.orgCode)
  const skus = goodsSkus.map((sku) => ({ ...sku, sellPrice: 8, imgState: 0, skuImgFileName: '' }))
  const cheaper = { ...goods, seen, goodsSkus: JSON.stringify(skus) }
  await call(page, phone, 'mgr/shop/goods/updateGoodsSkuApp', cheaper, seller.orgCode)
  await expect(top.getByText('¥8')).toBeVisible()
  await call(page, phone, 'mgr/org/org-customer/deleteCustomer', { orgCustomerId: serviceId }, seller.orgCode)
  await expect(top.getByText('还没有企业向您供货')).toBeVisible()
})
