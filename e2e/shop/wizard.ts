import type { Locator, Page } from '@playwright/test'
import { expect, leave, pick, topScreen } from '../harness'

const photo = 'server/seed/pictures/avatar-01.png'

/** What somebody does who publishes goods. */
export function seller(page: Page) {
  const top = topScreen(page)
  const button = (name: string | RegExp) => top.getByRole('button', { name, exact: true })
  const tap = (name: string | RegExp) => button(name).first().tap()
  const fill = (label: string, text: string) => top.getByLabel(label).fill(text)
  const back = () => leave(page)

  /** Chooses a picture, which is cut to a square before it is taken. */
  async function takePhoto(by: Locator = button('添加图片').first()) {
    await pick(page, by, photo)
    await tap('完成')
    await expect(button('完成')).toBeHidden()
  }
  async function chooseCategory(group: string, name: string) {
    await tap(group)
    await top.getByRole('radio', { name, exact: true }).tap()
    await tap('提交')
  }
  /** All that is asked about a tea. */
  async function fillBase(name: string) {
    await tap(/^商品基本信息/)
    await fill('商品名称', name)
    await takePhoto()
    await tap(/产地/)
    for (const name of ['浙江省', '杭州市', '西湖区']) await top.getByRole('menuitemradio', { name }).tap()
    await fill('保质期(个月)', '18')
    await fill('净含量(克)', '250')
    await tap(/等级/)
    await tap('特级')
    await tap('确认提交')
  }
  async function addSpecs(specs: Record<string, string[]>) {
    await tap(/^商品销售信息/)
    await tap('设置销售属性')
    for (const [name, values] of Object.entries(specs)) {
      await tap('新增销售属性')
      await top.getByPlaceholder('请输入销售属性名称').fill(name)
      await tap('确 定')
      await tap(new RegExp(`^${name}`))
      for (const value of values) {
        await tap('新增规格选项')
        await top.getByPlaceholder('请输入或选择规格选项').fill(value)
        await tap('确定')
      }
      await back()
    }
    await back()
  }
  /** In one go. */
  async function setPrices(market: string, price: string, stock: string) {
    await tap('批量设置价格')
    await fill('市场价', market)
    await fill('销售价', price)
    await fill('库存', stock)
    await fill('起售', '1')
    await tap('提交')
    await expect(page.getByText('批量设置成功')).toBeVisible()
    await back()
  }
  async function chooseFreight(name: string) {
    await tap(/运费模板/)
    await top.getByRole('radio', { name }).tap()
  }
  return {
    top,
    button,
    tap,
    fill,
    back,
    takePhoto,
    chooseCategory,
    fillBase,
    addSpecs,
    setPrices,
    chooseFreight,
  }
}
