import { aid, call, expect, newPhone, signIn, test } from '../harness'

test('a company opens its trade, sells in the mall and in chats, buys from a supplier, and finds it all among its accounts', async ({
  page,
  top,
}) => {
  test.slow()
  const [shop, purchase, quick] = [1, 3, 7]
  const company = await aid(page, 'newOrganisation', { openBusinesses: [shop!, purchase!] })
  const potter = await aid(page, 'newOrganisation', { openBusinesses: [quick!] })
  const { mainManager: manager, orgCode } = company
  const customer = newPhone()
  await aid(page, 'signIn', { phone: customer })
  const tap = (name: string | RegExp) => top.getByRole('button', { name }).first().tap()
  const rows = async (...texts: string[]) => {
    for (const text of texts) await expect(top.getByRole('button', { name: text })).toBeVisible()
  }

  await test.step('opens quick trade', async () => {
    await signIn(page, manager.phone)
    await page.goto('/')
    await tap('切换身份')
    await tap(company.orgName)
    await tap('展开菜单')
    await tap('开通商品交易')
    await tap('行业(必选)')
    await top.getByRole('radio', { name: '茶叶酒水' }).tap()
    await tap('确定选择')
    await top.getByRole('checkbox', { name: '同意' }).tap()
    await tap('下一步')
    await tap('跳过')
    await expect(top.getByText('商品交易工作台')).toBeVisible()
  })

  await test.step('sells; what was received a week ago is paid out', async () => {
    const bank = { openBankName: '兴业银行', bankAccountName: company.orgName, bankAccountNo: '6229081234' }
    const bound = { ...bank, subbranchName: '杭州分行' }
    await call(page, manager.phone, 'mgr/org/bank/orgBindSettleBank', bound, orgCode)
    const { skuCodes } = await aid(page, 'sell', {
      orgCode,
      goods: [['明前龙井', '绿茶', 'goods-01', 128.5, 128.5, 20]],
    })
    const bought = { phone: customer, skuCode: skuCodes[0]!, num: 2 }
    await aid(page, 'order', { ...bought, days: 12, reached: 50 })
    await aid(page, 'order', { ...bought, reached: 50 })
    // Each costs 12 yuan more for the way.
    const sold = { sellerNo: manager.orgEmployeeNo, phone: customer, name: '普洱' }
    await aid(page, 'quickOrder', { ...sold, price: 88.88, days: 12, happened: ['pay', 'ship', 'receive'] })
    await aid(page, 'quickOrder', { ...sold, price: 0.1, happened: ['pay'] })
    await aid(page, 'quickOrder', { ...sold, price: 0.2 })
  })

  await test.step('orders from one of the staff of its supplier, and pays', async () => {
    const { orgEmployeeNo: sellerNo, employeeName } = potter.quickManager
    await aid(page, 'quickOrder', { sellerNo, phone: customer, name: '陶罐', price: 12.3 })
    await aid(page, 'serve', { orgEmployeeNo: sellerNo, buyerNo: manager.orgEmployeeNo })
    const street = { areaId: '330106008', address: '龙井路1号' }
    const receiver = { truename: '梁宏', mobilePhone: '13800000009', ...street }
    await call(page, manager.phone, 'receiver-address/saveReceiverAddress', receiver)
    await page.goto('/')
    await tap('展开菜单')
    await tap('服务商')
    await tap('我的服务商')
    await tap(potter.orgName)
    await tap('服务商联系人')
    await tap(employeeName)
    await tap('商家制单')
    await tap('陶罐')
    for (const count of ['1', '2']) {
      await tap('增加')
      await expect(top.getByRole('button', { name: '修改数量' }).first()).toHaveText(count)
    }
    await tap('去下单')
    await tap('创建订单')
    await tap('立即支付')
    await tap('支付 ¥ 24.6')
    await tap('确认付款')
    await expect(top.getByRole('heading', { name: '支付成功' })).toBeVisible()
    await tap('返回首页')
  })

  await test.step('finds each yuan', async () => {
    await tap('展开菜单')
    await tap('财务')
    // 0.6 percent went to who carries the money.
    await rows('平台已结算：¥ 100.27', '等待平台结算 ¥ 12.1 1', '等待买家付款 ¥ 12.2 1')
    await rows('已支出：¥ 24.6', '待支付 ¥ 0')
    await tap('店铺结算')
    await tap('实际结算金额 255.46')
    await tap('订单金额 257')
    await expect(top.getByText('明前龙井')).toBeVisible()
  })
})
