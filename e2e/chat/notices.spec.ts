import { aid, call, expect, fingers, newPhone, showApp, signIn, test } from '../harness'

test('notices open at the newest, lead on, and older ones come in without a jump', async ({ page, top }) => {
  const phone = newPhone()
  await signIn(page, phone)
  const person = '/pages/mgr/personal/person-info/person-info'
  const notices = Array.from({ length: 21 }, (_, n) => ({
    title: `通知${n}`,
    content: `内容${'\n第二行'.repeat(n % 4)}`,
    ...(n === 20 && { page: person }),
  }))
  const older = Array.from({ length: 100 }, () => ({ title: '早先', content: '内容' }))
  await aid(page, 'notify', { phone, notices: [...older, ...notices] })
  await page.goto('/')
  const row = top.getByRole('button', { name: /系统通知/ })
  const unread = row.getByText('121', { exact: true })
  await expect(unread).toBeVisible()
  await row.tap()
  await expect(top.getByText('通知20')).toBeInViewport()
  const unreadNum = async () => (await call(page, phone, 'message/getMyMessagePage', {})).unreadNum
  await expect.poll(unreadNum).toBe(0)
  await aid(page, 'notify', { phone, notices: [{ title: '刚刚', content: '内容' }] })
  await expect(top.getByText('刚刚')).toBeInViewport()
  await expect(top.locator('.notice')).toHaveCount(11)

  const scroller = top.locator('.chat-scroll')
  await scroller.evaluate((list) => (list.scrollTop -= 40))
  await scroller.evaluate((list) => {
    list.scrollTop = list.scrollHeight
    // A picture comes before the browser tells that the view has moved.
    list.querySelector<HTMLElement>('.rows > :last-child')!.style.paddingBottom = '300px'
  })
  const fromEnd = () => scroller.evaluate((list) => list.scrollHeight - list.clientHeight - list.scrollTop)
  await expect.poll(fromEnd).toBeLessThan(1)

  const touch = await fingers(page)
  const pull = async () => {
    await touch('touchStart', [{ x: 100, y: 300 }])
    for (let y = 320; y <= 600; y += 20) await touch('touchMove', [{ x: 100, y }])
    await touch('touchEnd')
  }
  const top9 = () => top.getByText('通知11').evaluate((row) => row.getBoundingClientRect().top)
  await scroller.evaluate((list) => (list.scrollTop = 0))
  const before = await top9()
  let isLost = false
  await page.route('**/getMyMessagePage', (route) => {
    // The newest ones are asked for at any time.
    if (isLost || !(route.request().postDataJSON().pageNo > 1)) return route.fallback()
    isLost = true
    return route.abort()
  })
  await pull()
  await expect(top.getByText('加载失败，请检查网络')).toBeVisible()
  await expect(top.getByText('加载失败，请检查网络')).toBeHidden()
  await pull()
  await expect(top.getByText('通知10')).toBeAttached()
  await expect.poll(top9).toBeCloseTo(before, 0)
  await expect(top.getByText('通知0', { exact: true })).toHaveCount(0)
  await scroller.evaluate((list) => (list.scrollTop = 0))
  await pull()
  await expect(top.getByText('通知0', { exact: true })).toBeAttached()

  await top.getByRole('button', { name: /通知20/ }).tap()
  await expect(top).toHaveAttribute('data-route', person)
  // What comes below another page is unread until the person is back.
  await aid(page, 'notify', { phone, notices: [{ title: '稍后', content: '内容' }] })
  const covered = page.locator('.page:not(.top)').getByText('稍后')
  await expect(covered).toBeAttached()
  // One that grows meanwhile stands there once, as the newest.
  const paid = (id: string) => ({
    title: '付款',
    content: `订单${id}`,
    together: { id, content: '个订单', page: person },
  })
  await aid(page, 'notify', { phone, notices: [paid('甲')] })
  const below = page.locator('.page:not(.top) .notice')
  await expect(below.last()).toContainText('订单甲')
  await aid(page, 'notify', { phone, notices: [{ title: '又一个', content: '内容' }, paid('乙')] })
  await expect(below.last()).toContainText('2个订单')
  await expect(below.getByText('订单甲')).toHaveCount(0)
  await page.waitForTimeout(500)
  expect(await unreadNum()).toBe(3)
  await page.goBack()
  await expect.poll(unreadNum).toBe(0)
  // So is what comes while the app is in the background: another phone may be at hand.
  await showApp(page, false)
  await aid(page, 'notify', { phone, notices: [{ title: '夜里', content: '内容' }] })
  await expect(top.getByText('夜里')).toBeAttached()
  await page.waitForTimeout(500)
  expect(await unreadNum()).toBe(1)
  await showApp(page, true)
  await expect.poll(unreadNum).toBe(0)
  await page.goBack()
  await expect(unread).toBeHidden()
  await page.reload()
  await expect(row).toContainText('内容')
  await expect(unread).toBeHidden()
})

test('notices that cannot be loaded are not said to be none', async ({ page, top }) => {
  await signIn(page, newPhone())
  await page.goto('/')
  await page.route('**/getMyMessagePage', (route) => route.abort())
  await top.getByRole('button', { name: /系统通知/ }).tap()
  await expect(top.getByText('加载失败，请检查网络')).toBeVisible()
  await page.unroute('**/getMyMessagePage')
  await top.getByRole('button', { name: '重试' }).tap()
  await expect(top.getByText('还没有通知')).toBeVisible()
})

test('notices that the phone has shown without a network are read once it is back', async ({
  page,
  top,
  context,
}) => {
  const phone = newPhone()
  await signIn(page, phone)
  await aid(page, 'notify', { phone, notices: [{ title: '今日通知', content: '内容' }] })
  await page.goto('/')
  const row = top.getByRole('button', { name: /系统通知/ })
  await expect(row).toContainText('内容')
  await page.route('**/getMyMessagePage', (route) => route.abort())
  const failed = page.waitForEvent('requestfailed', (request) => request.url().endsWith('getMyMessagePage'))
  await row.tap()
  await failed
  await expect(top.getByText('今日通知')).toBeVisible()
  await page.unroute('**/getMyMessagePage')
  await context.setOffline(true)
  await context.setOffline(false)
  await expect.poll(async () => (await call(page, phone, 'message/getMyMessagePage', {})).unreadNum).toBe(0)
  await page.goBack()
  await expect(row.getByText('1', { exact: true })).toBeHidden()
})
