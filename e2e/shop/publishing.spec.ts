import { withQuery } from '@rules/addresses'
import { aid, call, expect, loseAnswer, newPhone, openPage, pick, signIn, test, topScreen } from '../harness'
import { seller } from './wizard'

test('a tea with two specs and six kinds goes on sale, gets another price and picture, and leaves the shelf for a while', async ({
  page,
  openPhone,
}) => {
  const { shopManager, orgCode, orgShortName } = await aid(page, 'newOrganisation')
  await signIn(page, shopManager.phone)
  const shop = seller(page)
  const { top, button, tap, fill, back } = shop
  await page.goto('/')
  await tap('切换身份')
  await tap(new RegExp(orgShortName))
  await tap('展开菜单')
  await tap('店铺')
  await tap('全部商品')
  await expect(top.getByText('还没有添加任何商品').first()).toBeVisible()
  await tap('发布商品')

  await shop.chooseCategory('绿茶', '龙井')
  await shop.fillBase('明前龙井')
  await shop.addSpecs({ 等级: ['特级', '一级'], 包装: ['罐装', '袋装', '礼盒'] })
  await shop.setPrices('200', '128.5', '30')
  await shop.takePhoto(button('批量上传图片').first())
  await tap(/^包装:礼盒/)
  await fill('销售价', '168')
  await tap('确认修改')
  await expect(button(/¥168/)).toBeVisible()
  await back()

  await tap(/商品描述/)
  await top.getByPlaceholder('写下您对商品的详细描述').fill('清明前采摘。\n冷藏保存。')
  await pick(page, button('添加图片'), 'server/seed/pictures/avatar-02.png')
  await tap('预览')
  await expect(top.getByText('冷藏保存')).toBeVisible()
  await tap('关闭')
  await tap('保存')
  await shop.chooseFreight('全国包邮')
  await tap(/售后服务/)
  await top.getByRole('checkbox', { name: /七天无理由退货/ }).tap()
  await tap('确定选择')
  await tap('发布商品')
  await expect(page.getByText('商品发布成功')).toBeVisible()

  // The seller finds it in both lists.
  const card = top.locator('.card', { hasText: '明前龙井' })
  await expect(card.first()).toContainText('¥128.5-168')
  await expect(top.getByRole('tab', { name: '上架 1' })).toBeVisible()
  await back()
  await tap('商品管理')
  await expect(card).toContainText('总库存:180 可售库存:180')

  const asked = { pageNo: 1, pageSize: 9, goodsName: '', state: '', orderType: '', salesOver: '' } as const
  const { records } = await call(page, shopManager.phone, 'mgr/shop/goods/pageShopGoods', asked, orgCode)
  const { goodsCode } = records[0]!
  const seen = () => call(page, shopManager.phone, 'goods/getGoodsDetail', { goodsCode })
  const buyer = await openPhone(newPhone())
  await openPage(buyer, withQuery('/pages/open/shop/goods/goods-show', { goodsCode }))
  await expect(topScreen(buyer).getByRole('heading', { name: '明前龙井' })).toBeVisible()
  await expect(topScreen(buyer).getByText('冷藏保存')).toBeVisible()
  const before = await seen()
  // The kinds of a group share its picture.
  const pictures = before.goodsCountState ? before.goodsSkus.map(({ skuImgUrl }) => skuImgUrl) : []
  expect(pictures).toEqual([pictures[0], pictures[0], pictures[0], '', '', ''])
  expect(pictures[0]).toMatch(/^\/files/)
  expect(before).toMatchObject({
    goodsCountState: 1,
    goodsIntro: '清明前采摘。\n冷藏保存。',
    goodsMinDeatilImgs: [expect.any(String)],
    postageTemplate: { templateName: '全国包邮' },
    goodsServices: [{ serviceName: '七天无理由退货' }],
  })

  await card.getByRole('button', { name: '编辑' }).tap()
  await tap(/^SKU数量 6/)
  await tap(/^包装:罐装/)
  await fill('销售价', '99')
  await tap('确认修改')
  // The price is on sale only once it is saved.
  await back()
  await tap('继续填写')
  await tap('确认保存')
  await expect(page.getByText('修改成功')).toBeVisible()
  await back()
  await expect(top.getByText('¥99-168')).toBeVisible()
  await tap(/^商品基本信息/)
  await shop.takePhoto()
  await top.getByRole('button', { name: '删除' }).first().tap()
  await tap('确认保存')
  // What the notice says may still be about the change before.
  if (!before.goodsCountState) throw new Error('The goods are gone')
  const [picture = ''] = before.goodsMinCarousels
  await expect.poll(seen).toMatchObject({ goodsMinCarousels: [expect.not.stringContaining(picture)] })
  await back()
  await back()
  await expect(card).toContainText('¥99-168')

  await loseAnswer(page, 'goods/updateState')
  await card.getByRole('button', { name: '下架' }).tap()
  await expect(page.getByText('操作失败，请检查网络')).toBeVisible()
  await expect(card).toContainText('已下架')
  // The button says the opposite by now; whoever taps again has not read that.
  await card.getByRole('button', { name: '上架' }).tap()
  await expect(page.getByText('商品下架成功')).toBeVisible()
  expect(await seen()).toMatchObject({ goodsCountState: 2 })
  await card.getByRole('button', { name: '上架' }).tap()
  await expect(page.getByText('商品上架成功')).toBeVisible()
  expect(await seen()).toMatchObject({ goodsCountState: 1 })
})

test('the wizard keeps what was typed and chosen through a reload, a broken upload and a new start', async ({
  page,
}) => {
  const { shopManager, orgCode, shopCode } = await aid(page, 'newOrganisation')
  await signIn(page, shopManager.phone)
  const start = withQuery('/pages/mgr/shop/goods/goods_publish/choose_category', { orgCode, shopCode })
  await openPage(page, start)
  const shop = seller(page)
  const { top, button, tap, fill, back } = shop
  await shop.chooseCategory('绿茶', '龙井')

  await tap(/^商品基本信息/)
  await fill('商品名称', '雨前龙井')
  await shop.takePhoto()
  // A moment later the phone has the picture on its disk.
  await expect(async () => {
    const size = await page.evaluate(async () => {
      let folder = await navigator.storage.getDirectory()
      for (const name of ['doc', 'temp']) folder = await folder.getDirectoryHandle(name)
      for await (const file of folder.values()) return (await (file as FileSystemFileHandle).getFile()).size
    })
    expect(size).toBeGreaterThan(0)
  }).toPass()
  await page.reload()
  await expect(top.getByLabel('商品名称')).toHaveValue('雨前龙井')
  await expect
    .poll(() =>
      button('图片1')
        .locator('img')
        .evaluate((img: HTMLImageElement) => img.naturalWidth),
    )
    .toBeGreaterThan(99)
  // Back keeps the words, and drops the pictures after a question.
  await back()
  await expect(page.getByText(/返回后未提交的图片将不做保留/)).toBeVisible()
  await tap('确认返回')
  await shop.fillBase('雨前龙井 口粮')
  await expect(top.getByText('雨前龙井 口粮')).toBeVisible()
  await shop.addSpecs({ 净含量: ['250克'] })
  await shop.setPrices('99', '88', '5')
  await back()
  await shop.chooseFreight('普通快递')

  await loseAnswer(page, 'saveGoods')
  await tap('发布商品')
  await expect(page.getByText('操作失败，请检查网络')).toBeVisible()
  await openPage(page, start)
  await tap('继续填写')
  await expect(top.getByText('雨前龙井 口粮')).toBeVisible()
  await tap('发布商品')
  await expect(page.getByText('商品发布成功')).toBeVisible()
  const asked = { pageNo: 1, pageSize: 9, goodsName: '', state: '', orderType: '', salesOver: '' } as const
  const list = await call(page, shopManager.phone, 'mgr/shop/goods/pageShopGoods', asked, orgCode)
  expect(list.records.map(({ goodsName }) => goodsName)).toEqual(['雨前龙井 口粮'])
  await openPage(page, start)
  await expect(button('绿茶')).toBeVisible()
  await expect(button('继续填写')).toBeHidden()
})

test('goods whose page was left while they go up are published once, and nobody goes on with their form', async ({
  page,
}) => {
  const { shopManager, orgCode, shopCode } = await aid(page, 'newOrganisation')
  await signIn(page, shopManager.phone)
  await openPage(page, withQuery('/pages/mgr/shop/goods/goods_mgr/goods_list', { orgCode, shopCode }))
  const shop = seller(page)
  const { top, button, tap, back } = shop
  await tap('发布商品')
  await shop.chooseCategory('绿茶', '龙井')
  await shop.fillBase('明前龙井')
  await shop.addSpecs({ 净含量: ['250克'] })
  await shop.setPrices('99', '88', '5')
  await back()
  await shop.chooseFreight('普通快递')

  let goOn = () => {}
  const held = new Promise<void>((resolve) => (goOn = resolve))
  await page.route('**/saveGoods', async (route) => {
    await held
    await route.continue()
  })
  await tap('发布商品')
  await expect(button(/^发布中/)).toBeVisible()
  await back()
  await tap('发布商品')
  await tap('继续填写')
  await expect(top.getByText('明前龙井')).toBeVisible()
  goOn()
  await expect(page.getByText('商品发布成功')).toBeVisible()
  await expect(top.getByRole('tab', { name: '上架 1' })).toBeVisible()
  await tap('发布商品')
  await expect(button('绿茶')).toBeVisible()
  await expect(button('继续填写')).toBeHidden()
})

test('goods that were begun before the organisation had a shop go on with what a shop asks for', async ({
  page,
}) => {
  const { shopManager, orgCode, shopCode } = await aid(page, 'newOrganisation')
  const start = '/pages/mgr/shop/goods/goods_publish/choose_category'
  await signIn(page, shopManager.phone)
  await openPage(page, withQuery(start, { orgCode }))
  const shop = seller(page)
  await shop.chooseCategory('绿茶', '龙井')
  await shop.fillBase('明前龙井')
  await expect(shop.button(/^商品描述/)).toBeVisible()
  await expect(shop.button(/^运费模板/)).toBeHidden()

  await openPage(page, withQuery(start, { orgCode, shopCode }))
  await shop.tap('继续填写')
  await expect(shop.top.getByText('明前龙井')).toBeVisible()
  await shop.chooseFreight('普通快递')
  await expect(shop.button(/^运费模板/)).toContainText('普通快递')
})

test('another category asks for its own attributes and kinds, and keeps the rest of the form', async ({
  page,
}) => {
  const { shopManager, orgCode, shopCode } = await aid(page, 'newOrganisation')
  await signIn(page, shopManager.phone)
  await openPage(
    page,
    withQuery('/pages/mgr/shop/goods/goods_publish/choose_category', { orgCode, shopCode }),
  )
  const { top, button, tap, fillBase } = seller(page)
  /** By the first letters of its name. */
  async function choose(letters: string, path: string) {
    await top.getByPlaceholder(/搜索分类/).fill(letters)
    await top.getByRole('radio', { name: path.split('->').at(-1) }).tap()
    await tap('提交')
    await expect(top.getByText(`已选择: ${path}`)).toBeVisible()
  }
  const [green, shirt] = ['食品饮料->茶叶->绿茶->龙井', '数码服饰->服装->T恤->文化衫']
  await choose('lj', green)
  await fillBase('明前龙井')
  for (const [letters, path, isKept] of [
    ['lj', green, true],
    ['whs', shirt, false],
  ] as const) {
    await tap(/^商品类目/)
    await tap('确认')
    await choose(letters, path)
    await expect(top.getByText('明前龙井')).toBeVisible({ visible: isKept })
  }
  await tap(/^商品基本信息/)
  await expect(top.getByLabel('商品名称')).toHaveValue('明前龙井')
  await expect(top.getByLabel('净含量(克)')).toBeHidden()
  await page.goBack()
  // The category gives the specs: only their values are free.
  await tap(/^商品销售信息/)
  await tap('设置销售属性')
  await expect(button('新增销售属性')).toBeHidden()
  await tap(/^颜色/)
  await tap('新增规格选项')
  await tap('藏青')
  await tap('确定')
  await page.goBack()
  await page.goBack()
  await expect(top.getByText('规格名称:尺码,还未填写选项值是否继续填写')).toBeVisible()
  await tap('稍后填写')
  await expect(top.getByRole('heading', { name: '颜色:藏青' })).toBeVisible()
})

test('who has no shop publishes for those whom the organisation supplies', async ({ page, openPhone }) => {
  const supply = 2
  const supplier = await aid(page, 'newOrganisation', { openBusinesses: [supply] })
  const buyer = await aid(page, 'newOrganisation')
  const { orgEmployeeNo } = supplier.employee
  const { serviceId } = await aid(page, 'serve', { orgEmployeeNo, buyerNo: buyer.mainManager.orgEmployeeNo })
  await signIn(page, supplier.supplyManager.phone)
  const shop = seller(page)
  const { top, tap, back } = shop
  await page.goto('/')
  await tap('切换身份')
  await tap(new RegExp(supplier.orgShortName))
  await tap('展开菜单')
  await tap('供应')
  await tap(/^发布商品/)
  await shop.chooseCategory('绿茶', '龙井')
  await shop.fillBase('明前龙井')
  await shop.addSpecs({ 净含量: ['250克'] })
  await shop.setPrices('99', '88', '5')
  await back()
  await expect(top.getByText('运费模板')).toBeHidden()
  await tap('发布商品')
  await expect(page.getByText('商品发布成功')).toBeVisible()
  await tap('商品管理')
  await tap('编辑')
  // Nobody has described it yet: it can be changed all the same.
  await tap(/^商品基本信息/)
  await shop.fill('商品名称', '明前狮峰龙井')
  await tap('确认保存')
  await expect(page.getByText('修改成功')).toBeVisible()
  await back()
  await back()
  await expect(top.getByText('明前狮峰龙井')).toBeVisible()

  await aid(page, 'supply', { serviceId })
  const theirs = await openPhone(buyer.mainManager.phone)
  await openPage(
    theirs,
    `/pages/open/supply/supply_index?orgCode=${supplier.orgCode}&myOrgCode=${buyer.orgCode}`,
  )
  await expect(topScreen(theirs).getByText('明前狮峰龙井')).toBeVisible()
  await tap('下架')
  await expect(topScreen(theirs).getByText('暂无供应商品')).toBeVisible()
})
