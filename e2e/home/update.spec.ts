import { cpSync, mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import type { AppVersion } from '@contract/app'
import { aid, expect, newPhone, signIn, test, topScreen } from '../harness'
import { clientFolder, ownServer } from '../own-server'

function changeFile(file: string, from: RegExp, to: string) {
  const text = readFileSync(file, 'utf8')
  expect(text).toMatch(from)
  writeFileSync(file, text.replace(from, to))
}

/** A server of one test alone, with a build that the test may change. */
async function serverWithBuild() {
  const folder = mkdtempSync(path.join(tmpdir(), 'vemo-client-'))
  cpSync(clientFolder, folder, { recursive: true })
  const server = await ownServer(folder)
  const remove = () => server.remove().then(() => rmSync(folder, { recursive: true }))
  return { address: server.address, folder, remove }
}

/** Says of a build that it is newer than the one that phones run, and how they take it. */
const publish = (folder: string, fields: Partial<AppVersion>) =>
  writeFileSync(
    path.join(folder, 'version.json'),
    JSON.stringify({ appid: 'vemo', version: '1.1.0', versionCode: 110, ...fields }),
  )

/** Gives the code of a build new names, as that of a newer one has them. */
function renameCode(folder: string) {
  const assets = path.join(folder, 'assets')
  const code = readdirSync(assets).filter((name) => /\.(js|css)$/.test(name))
  const names = new Map(code.map((name) => [name, name.replace('-', '-N')]))
  for (const [name, next] of names) renameSync(path.join(assets, name), path.join(assets, next))
  for (const file of ['index.html', ...[...names.values()].map((name) => `assets/${name}`)]) {
    const text = readFileSync(path.join(folder, file), 'utf8')
    const renamed = text.replace(/[\w.-]+\.(js|css)\b/g, (name) => names.get(name) ?? name)
    writeFileSync(path.join(folder, file), renamed)
  }
}

test('an app that stays open over an update says so, and goes on at the page that was asked for', async ({
  browser,
}) => {
  const server = await serverWithBuild()
  const page = await browser.newPage({ baseURL: server.address })
  const top = topScreen(page)
  try {
    const phone = newPhone()
    await signIn(page, phone)
    await page.goto('/')
    await expect(top.getByText('还没有聊天')).toBeVisible()
    const open = (actionContent: string) =>
      aid(page, 'command', {
        phone,
        bizSign: 'execActionEvent',
        bizParam: { actionType: 'navigateTo', actionContent },
      })
    await open('/pages/none')
    await expect(page.getByText('没有这个页面')).toBeVisible()

    renameCode(server.folder)
    const dialog = page.getByRole('dialog', { name: 'Vemo已更新' })
    // However late the server answers: once closed, the dialog stays so.
    let looks = 0
    await page.route('**/*', async (route) => {
      if (route.request().method() === 'HEAD') await page.waitForTimeout(looks++ * 300)
      await route.fallback()
    })
    await top.getByRole('button', { name: '购物车' }).click()
    await expect(dialog).toBeVisible()
    await page.goBack()
    await expect(dialog).toBeHidden()
    await page.waitForTimeout(1000)
    await expect(dialog).toBeHidden()
    await page.unroute('**/*')
    await expect(top).toHaveAttribute('data-route', '/pages/index/index')

    await open('/pages/open/public_tip?title=新品&content=已上架')
    await dialog.getByRole('button', { name: '重新打开' }).click()
    await expect(top).toContainText('已上架')
    await page.goBack()
    await expect(top).toHaveAttribute('data-route', '/pages/index/index')
    await open('/pages/none')
    await expect(page.getByText('没有这个页面')).toBeVisible()
  } finally {
    await page.close()
    await server.remove()
  }
})

test.describe('with a new build at the server', () => {
  test.use({ serviceWorkers: 'allow' })

  test('a forced update is checked, made ready, and runs after the restart', async ({ browser }) => {
    test.setTimeout(120_000)
    const server = await serverWithBuild()
    const { folder } = server
    const page = await browser.newPage({ baseURL: server.address })
    try {
      await signIn(page, newPhone())
      await page.goto('/')
      await page.evaluate(() => navigator.serviceWorker.ready.then(() => {}))
      publish(folder, { updateMode: 6, updateContent: '更快\n更稳' })

      await page.reload()
      const dialog = page.getByRole('dialog', { name: '有新的资源更新' })
      await expect(dialog).toContainText('当前版本已无法正常使用请立即更新!!!')
      await expect(dialog.getByRole('button')).toHaveText(['退出APP', '立即更新'])

      await dialog.getByRole('button', { name: '立即更新' }).click()
      await expect(page.getByText('应用更新失败!')).toBeVisible()
      await expect(dialog.getByRole('button')).toHaveText(['退出APP', '立即安装'])

      changeFile(path.join(folder, 'service-worker.js'), /build-\w+/, 'build-next')
      changeFile(path.join(folder, 'index.html'), /<title>Vemo/, '<title>Vemo 1.1')
      await dialog.getByRole('button', { name: '立即安装' }).click()
      const notice = page.getByRole('dialog', { name: '应用资源更新完成,应用即将重新启动！' })
      await expect(notice).toBeVisible({ timeout: 30_000 })
      publish(folder, {})
      await notice.getByRole('button', { name: '确认' }).click()
      await expect(page).toHaveTitle('首页 - Vemo 1.1')
      await expect(topScreen(page)).toHaveAttribute('data-route', '/pages/index/index')
    } finally {
      await page.close()
      await server.remove()
    }
  })
})

test('an update can be put off until somebody asks, but not one that is forced', async ({ browser }) => {
  test.setTimeout(120_000)
  const server = await serverWithBuild()
  const page = await browser.newPage({ baseURL: server.address })
  try {
    await signIn(page, newPhone())
    const about = '/pages/mgr/personal/about/about'
    const ask = topScreen(page).getByRole('button', { name: 'Version 1.0.0' })
    await page.goto(about)
    await ask.click()
    await expect(page.getByText('您已是最新版本!')).toBeVisible()
    const version = { updateType: 1, fileSize: 12, downloadUrl: 'https://pages.test/app' } as const
    publish(server.folder, { updateMode: 7, ...version })
    await page.goto('/')
    const dialog = page.getByRole('dialog', { name: '发现新版本 1.1.0(12MB)' })
    await expect(dialog.getByRole('button')).toHaveText(['', '暂不升级', '去下载'])
    const putOff = dialog.getByRole('button', { name: '暂不升级' })
    await putOff.click()
    await expect(dialog).toBeHidden()
    await page.goto(about)
    await putOff.click()
    await expect(ask).toContainText('有新版本')
    await ask.click()
    await expect(dialog).toBeVisible()

    publish(server.folder, { updateMode: 8, ...version })
    await page.reload()
    await expect(dialog.getByRole('button')).toHaveText(['退出APP', '去下载'])
    await page.evaluate(() => history.back())
    await expect(page.getByText('Vemo已退出')).toBeVisible()
  } finally {
    await page.close()
    await server.remove()
  }
})
