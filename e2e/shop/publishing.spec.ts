import { withQuery } from '@rules/addresses'
import type { Locator, Page } from '@playwright/test'
import { aid, call, expect, openPage, pick, signIn, test } from '../harness'

const photo = 'server/seed/pictures/avatar-01.png'

/** Chooses a picture, which is cut to a square before it is taken. */
async function pickSquare(page: Page, top: Locator, button: Locator) {
  await pick(page, button, photo)
  await top.getByRole('button', { name: '完成' }).tap()
  await expect(top.getByRole('button', { name: '完成' })).toBeHidden()
}

test('a tea with two specs and six kinds goes on sale', async ({ page, top }) => {
  const { shopManager, orgCode, shopCode } = await aid(page, 'newOrganisation')
  await signIn(page, shopManager.phone)
  await openPage(
    page,
    withQuery('/pages/mgr/shop/goods/goods_publish/choose_category', { orgCode, shopCode }),
  )
  const tap = (name: string | RegExp) => top.getByRole('button', { name, exact: true }).tap()
  const fill = (label: string, text: string) => top.getByLabel(label).fill(text)

  await tap('绿茶')
  await top.getByRole('radio', { name: '龙井' }).tap()
  await tap('提交')
  await tap(/^商品基本信息/)
  await fill('商品名称', '明前龙井')
  await pickSquare(page, top, top.getByRole('button', { name: '添加图片' }))
  await tap('确认提交')
  await expect(page.getByText('请选择产地')).toBeVisible()
  await tap(/产地/)
  for (const name of ['浙江省', '杭州市', '西湖区']) await top.getByRole('menuitemradio', { name }).tap()
  await fill('保质期(个月)', '18')
  await fill('净含量(克)', '250')
  await tap(/等级/)
  await tap('特级')
  await tap('确认提交')

  await tap(/^商品销售信息/)
  await tap('设置销售属性')
  for (const [name, values] of Object.entries({ 等级: ['特级', '一级'], 包装: ['罐装', '袋装', '礼盒'] })) {
    await tap('新增销售属性')
    await top.getByPlaceholder('请输入销售属性名称').fill(name)
    await tap('确 定')
    await tap(new RegExp(`^${name}`))
    for (const value of values) {
      await tap('新增规格选项')
      await top.getByPlaceholder('请输入或选择规格选项').fill(value)
      await tap('确定')
    }
    await page.goBack()
  }
  await page.goBack()
  await tap('批量设置价格')
  await fill('市场价', '200')
  await fill('销售价', '128.5')
  await fill('库存', '30')
  await fill('起售', '1')
  await tap('提交')
  await expect(page.getByText('批量设置成功')).toBeVisible()
  await page.goBack()
  await pickSquare(page, top, top.getByRole('button', { name: '批量上传图片' }).first())
  await top
    .getByRole('button', { name: /^包装:礼盒/ })
    .first()
    .tap()
  await fill('销售价', '168')
  await tap('确认修改')
  await expect(top.getByRole('button', { name: /¥168/ })).toBeVisible()
  await page.goBack()

  await tap(/商品描述/)
  await top.getByPlaceholder('写下您对商品的详细描述').fill('清明前采摘。\n冷藏保存。')
  await pick(page, top.getByRole('button', { name: '添加图片' }), photo)
  await tap('预览')
  await expect(top.getByText('冷藏保存')).toBeVisible()
  await tap('关闭')
  await tap('保存')
  await tap(/运费模板/)
  await top.getByRole('radio', { name: '全国包邮' }).tap()
  await tap(/售后服务/)
  await top.getByRole('checkbox').first().tap()
  await tap('确定选择')
  await tap('发布商品')
  await expect(page.getByText('商品发布成功')).toBeVisible()
  const asked = { pageNo: 1, pageSize: 9, goodsName: '', state: '', orderType: '', salesOver: '' } as const
  const list = await call(page, shopManager.phone, 'mgr/shop/goods/pageShopGoods', asked, orgCode)
  expect(list.records).toMatchObject([{ minSellPrice: 128.5, maxSellPrice: 168, stockTotal: 180 }])
})
