import { withQuery } from '@rules/addresses'
import { aid, call, expect, openPage, pick, signIn, test } from '../harness'
import { seller } from './wizard'

const photo = 'server/seed/pictures/avatar-02.png'

test('two clerks at the same goods see and keep what the other one has saved', async ({
  page,
  openPhone,
}) => {
  const { mainManager, shopManager, orgCode } = await aid(page, 'newOrganisation')
  await aid(page, 'sell', { orgCode, goods: [['明前龙井', '绿茶', 'goods-01', 128, 128, 20]] })
  const asked = { pageNo: 1, pageSize: 9, goodsName: '', state: '', orderType: '', salesOver: '' } as const
  const { records } = await call(page, shopManager.phone, 'mgr/shop/goods/pageShopGoods', asked, orgCode)
  const { goodsCode } = records[0]!
  const editor = withQuery('/pages/mgr/shop/goods/shop-goods-edit', { orgCode, goodsCode })

  await signIn(page, shopManager.phone)
  await openPage(page, editor)
  const mine = seller(page)
  await expect(mine.top.getByLabel('商品名称')).toHaveValue('明前龙井')
  await mine.takePhoto()
  const colleague = await openPhone(mainManager.phone)
  await openPage(colleague, editor)
  const theirs = seller(colleague)
  await theirs.takePhoto()
  await pick(colleague, theirs.button('添加图片').last(), photo)
  await theirs.tap('确认保存')
  await expect(colleague.getByText('修改成功')).toBeVisible()

  await expect(mine.top.getByRole('button', { name: /^图片/ })).toHaveCount(4)
  await mine.fill('商品名称', '明前龙井 头采')
  await mine.tap('确认保存')
  await expect(page.getByText('修改成功')).toBeVisible()
  await expect(theirs.top.getByLabel('商品名称')).toHaveValue('明前龙井 头采')
  const kept = await call(page, shopManager.phone, 'mgr/shop/goods/getGoodsDetail', { goodsCode }, orgCode)
  expect([kept.goodsCarouselsResource.length, kept.goodsDetailResource.length]).toEqual([3, 1])
})

test('a new price stays while a colleague changes something else, and whoever changes it too is told', async ({
  page,
  openPhone,
}) => {
  const { mainManager, shopManager, orgCode } = await aid(page, 'newOrganisation')
  await aid(page, 'sell', { orgCode, goods: [['明前龙井', '绿茶', 'goods-01', 100, 100, 20]] })
  const asked = { pageNo: 1, pageSize: 9, goodsName: '', state: '', orderType: '', salesOver: '' } as const
  const { records } = await call(page, shopManager.phone, 'mgr/shop/goods/pageShopGoods', asked, orgCode)
  const { goodsCode } = records[0]!
  const kinds = withQuery('/pages/mgr/shop/goods/shop-goods-sku', { orgCode, goodsCode })
  await signIn(page, shopManager.phone)
  await openPage(page, kinds)
  const colleague = await openPhone(mainManager.phone)
  await openPage(colleague, kinds)
  const [mine, theirs] = [seller(page), seller(colleague)]
  const first = /市场价/
  const kept = async () => {
    const goods = await call(page, shopManager.phone, 'mgr/shop/goods/getGoodsDetail', { goodsCode }, orgCode)
    return [goods.goodsSkus[0]!.sellPrice, goods.goodsSkus[0]!.minBuyNum]
  }
  async function reprice(price: number, least: number) {
    await theirs.tap(first)
    await theirs.fill('市场价', '200')
    await theirs.fill('销售价', String(price))
    await theirs.tap('确认修改')
    await theirs.tap('确认保存')
    await expect.poll(kept).toEqual([price, least])
  }

  await mine.tap(first)
  await mine.fill('最低购买量', '2')
  await reprice(150, 1)
  await expect(mine.top.getByLabel('销售价')).toHaveValue('150')
  await mine.tap('确认修改')
  await mine.tap('确认保存')
  await expect.poll(kept).toEqual([150, 2])

  await mine.tap(first)
  await mine.fill('销售价', '120')
  await mine.tap('确认修改')
  await reprice(160, 2)
  await mine.tap('确认保存')
  await expect(page.getByText('销售价已被改为“160”')).toBeVisible()
  expect(await kept()).toEqual([160, 2])
  await mine.tap('确认保存')
  await expect.poll(kept).toEqual([120, 2])
})

test('an ad that is open on two phones shows what was saved last, and is gone from both lists at once', async ({
  page,
  openPhone,
}) => {
  const { mainManager, shopManager, orgCode } = await aid(page, 'newOrganisation')
  const goods = ['明前龙井', '正山小种'].map((name): [string, string, string, number, number, number] => [
    name,
    '绿茶',
    'goods-01',
    128,
    128,
    20,
  ])
  await aid(page, 'sell', { orgCode, goods })
  const list = withQuery('/pages/mgr/shop/shop-manage/shop-recommend/shop-recommend-list', {
    orgCode,
    type: 2,
  })
  await signIn(page, shopManager.phone)
  await openPage(page, list)
  const mine = seller(page)
  await mine.tap('添加广告')
  await mine.takePhoto(mine.button('上传广告图片'))
  await mine.tap('提 交')
  await mine.tap(/^未链接商品/)
  const colleague = await openPhone(mainManager.phone)
  await openPage(colleague, list)
  const theirs = seller(colleague)
  await theirs.tap(/^未链接商品/)
  async function link(name: string) {
    await theirs.tap(/^(添加|换一个)$/)
    await theirs.top.getByRole('radio', { name: new RegExp(name) }).tap()
    await theirs.tap('提交')
    await theirs.tap('提 交')
    await expect(mine.top.getByText(name)).toBeVisible()
  }
  await link('明前龙井')
  await link('正山小种')
  await theirs.back()
  await mine.tap('删 除')
  await mine.tap('确认')
  for (const { top } of [mine, theirs]) await expect(top.getByText('还没有添加广告图片')).toBeVisible()
  await expect(page.getByText('内容不存在')).toHaveCount(0)
})
