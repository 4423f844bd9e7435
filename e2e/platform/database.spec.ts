import { chromium, type BrowserContext, type Page } from '@playwright/test'
import { expect, test as base } from '../harness'

declare const window: Window & {
  database: typeof import('@/platform/database').$sqliteDbUtil
  finished(number: number): Promise<void>
}

interface Phone {
  /** A new window of the app, in a browser that keeps its files, also when it was killed before. */
  window(): Promise<Page>
  /** The same, ready to work with the databases. */
  open(): Promise<Page>
  kill(): Promise<void>
}

// Starting a browser with a profile of its own takes a while.
base.describe.configure({ timeout: 120_000 })

const ready = (page: Page) => page.waitForFunction(() => 'database' in window)

const test = base.extend<{ phone: Phone }>({
  phone: async ({ baseURL, launchOptions }, use, info) => {
    let browser: BrowserContext | undefined
    const start = () =>
      chromium.launchPersistentContext(info.outputPath('profile'), {
        ...launchOptions,
        baseURL,
        serviceWorkers: 'block',
      })
    const phone: Phone = {
      async window() {
        browser ??= await start()
        const page = await browser.newPage()
        await page.addInitScript(() => {
          localStorage.token = '"t"'
          localStorage.tokenExpireTime = '9999999999'
        })
        await page.route('**/checkLoginState', (route) =>
          route.fulfill({ json: { code: 1, msg: '', data: null } }),
        )
        await page.goto('/e2e/database')
        return page
      },
      async open() {
        const page = await phone.window()
        await ready(page)
        return page
      },
      async kill() {
        const session = await browser!.browser()!.newBrowserCDPSession()
        const { processInfo } = await session.send('SystemInfo.getProcessInfo')
        const gone = new Promise((resolve) => browser!.once('close', resolve))
        for (const { id } of processInfo) {
          try {
            process.kill(id, 'SIGKILL')
          } catch {
            // gone with the one before it
          }
        }
        await gone
        browser = undefined
      },
    }
    await use(phone)
    await browser?.close()
  },
})

test('statements run in order and answer without ever failing', async ({ phone }) => {
  const page = await phone.open()
  const logged: string[] = []
  page.on('console', (message) => logged.push(message.text()))
  const answers = await page.evaluate(async () => {
    const path = '_doc/sqliteDB/a_im.db'
    const { isOpenSqliteDb, executeSql, executeSelectSql } = window.database
    const closed = isOpenSqliteDb('a_im', path)
    const refused = await executeSql('a_im', 'create table note (id text primary key, body)')
    const requested = isOpenSqliteDb('a_im', path, true)
    // Not waited for: each must find what the one before it did.
    const create = executeSql('a_im', 'create table if not exists note (id text primary key, body)')
    const again = executeSql('a_im', 'create table if not exists note (id text primary key, body)')
    const insert = executeSql('a_im', 'insert into note values (?, ?)', ['1', `it's "密语"; drop table note`])
    const found = executeSelectSql('a_im', 'select * from note where id = $id', { $id: '1' })
    return {
      closed,
      refused,
      requested,
      done: await Promise.all([create, again, insert]),
      open: isOpenSqliteDb('a_im', path),
      found: await found,
      nothing: await executeSelectSql('a_im', 'select * from note where id = ?', ['2']),
      noTable: await executeSelectSql('a_im', 'select * from missing where id = ?', ['密语']),
      twice: await executeSql('a_im', 'insert into note values (?, ?)', ['1', '密语']),
    }
  })
  expect(answers).toEqual({
    closed: false,
    refused: false,
    requested: true,
    done: [true, true, true],
    open: true,
    found: [{ id: '1', body: `it's "密语"; drop table note` }],
    nothing: [],
    noTable: null,
    twice: false,
  })
  expect(logged.join('\n')).toContain('insert into note values (?, ?)')
  expect(logged.join('\n')).not.toContain('密语')
})

test('a transaction is done whole or not at all, and many rows are written at once', async ({ phone }) => {
  const page = await phone.open()
  const rows = [
    { id: '1', body: { text: '你好' }, time: 1700000000 },
    { id: '2', body: null, time: 1700000001 },
  ]
  const found = await page.evaluate(async (rows) => {
    const { openSqliteDb, executeSql, executeSelectSql, executeTransaction, replaceRows } = window.database
    await openSqliteDb('a', 'a.db')
    await executeSql('a', 'create table note (id text primary key, body text, time integer)')
    const written = [await replaceRows('a', 'note', rows), await replaceRows('a', 'note', [])]
    const halfWrong = await executeTransaction('a', [
      ['delete from note'],
      ['insert into note (id) values (?)', ['3']],
      ['insert into missing values (1)'],
    ])
    const right = await executeTransaction('a', [
      ['delete from note where id = ?', ['2']],
      ['insert into note (id) values (?)', ['4']],
    ])
    return { written, halfWrong, right, rows: await executeSelectSql('a', 'select * from note order by id') }
  }, rows)
  expect(found).toEqual({
    written: [true, true],
    halfWrong: false,
    right: true,
    rows: [
      { id: '1', body: '{"text":"你好"}', time: 1700000000 },
      { id: '4', body: null, time: null },
    ],
  })
})

test('the databases of several people stay on one phone', async ({ phone }) => {
  const names = Array.from({ length: 16 }, (_, number) => `人#${number}?_im`)
  const visit = async (page: Page) =>
    page.evaluate(async (names) => {
      const { openSqliteDb, executeSql, executeSelectSql } = window.database
      const found: unknown[] = []
      for (const name of names) {
        await openSqliteDb(name, `_doc/sqliteDB/${name}.db`)
        await executeSql(name, 'create table if not exists owner (name text primary key)')
        found.push(...((await executeSelectSql(name, 'select name from owner')) ?? ['failed']))
        await executeSql(name, 'insert or ignore into owner values (?)', [name])
      }
      return found
    }, names)
  const page = await phone.open()
  expect(await visit(page)).toEqual([])
  await page.reload()
  await ready(page)
  expect(await visit(page)).toEqual(names.map((name) => ({ name })))
})

test('a browser killed in the middle of writes keeps every finished transaction', async ({ phone }) => {
  let finished = 0
  for (const round of ['first', 'second', 'last']) {
    const page = await phone.open()
    const { check, last, ...counted } = await page.evaluate(async () => {
      const { openSqliteDb, executeSql, executeSelectSql } = window.database
      await openSqliteDb('a', 'a.db')
      await executeSql('a', 'create table if not exists half (number integer, side text, filling text)')
      const found = await executeSelectSql<Record<'last' | 'numbers' | 'halves' | 'check', number>>(
        'a',
        `select coalesce(max(number), 0) last, count(distinct number) numbers, count(*) halves,
          (select group_concat(integrity_check) from pragma_integrity_check) "check" from half`,
      )
      return found![0]!
    })
    expect({ check, ...counted }).toEqual({ check: 'ok', numbers: last, halves: 2 * last })
    expect(last).toBeGreaterThanOrEqual(finished)
    if (round === 'last') break

    await page.exposeFunction('finished', (number: number) => (finished = number))
    const writing = page.evaluate(async (next) => {
      const insert = 'insert into half values (?, ?, ?)'
      const filling = 'x'.repeat(1_000_000)
      for (let number = next; ; number++) {
        const done = await window.database.executeTransaction('a', [
          [insert, [number, 'left', filling]],
          [insert, [number, 'right', filling]],
        ])
        if (done) void window.finished(number)
      }
    }, last + 1)
    writing.catch(() => {})
    await expect.poll(() => finished, { timeout: 20_000 }).toBeGreaterThan(last + 5)
    await phone.kill()
  }
})

test('of a damaged table all is kept but what stood on the damaged page', async ({ phone }) => {
  const page = await phone.open()
  const kept = (fill = '') =>
    page.evaluate(async (fill) => {
      const { openSqliteDb, executeSql, executeSelectSql } = window.database
      await openSqliteDb('a', 'a.db', ['create table if not exists note (id integer primary key, body text)'])
      if (fill) await executeSql('a', fill)
      const query = 'select count(*) count, min(id) first, max(id) last, sum(length(body)) size from note'
      return (await executeSelectSql<Record<'count' | 'first' | 'last' | 'size', number>>('a', query))![0]!
    }, fill)
  const numbers = 'with recursive n(id) as (select 1 union all select id + 1 from n where id < 20000)'
  const all = { count: 20000, first: 1, last: 20000, size: 6_000_000 }
  expect(await kept(`insert into note ${numbers} select id, printf('%0300d', id) from n`)).toEqual(all)

  await page.goto('/favicon.svg')
  await page.evaluate(async () => {
    const root = await navigator.storage.getDirectory()
    const folder = await (await root.getDirectoryHandle('databases')).getDirectoryHandle('.opaque')
    for await (const handle of folder.values() as AsyncIterable<FileSystemFileHandle>) {
      const { size } = await handle.getFile()
      if (size < 1_000_000) continue
      const file = await handle.createWritable({ keepExistingData: true })
      const position = 4096 + 8192 * Math.floor(size / 8192 / 2)
      await file.write({ type: 'write', position, data: new Uint8Array(8192) })
      await file.close()
    }
  })
  await page.goto('/e2e/database')
  await ready(page)
  const { count, size, ...ends } = await kept()
  expect(ends).toEqual({ first: 1, last: 20000 })
  expect(size).toBe(300 * count)
  expect(count).toBeGreaterThan(19900)
  expect(count).toBeLessThan(20000)
})

test('work goes on after the browser has cut off the open files', async ({ phone }) => {
  const page = await phone.open()
  await page.route('**/worker-*.js', async (route) => {
    const response = await route.fetch()
    const cutOff = `{
      const files = new Set()
      const { createSyncAccessHandle } = FileSystemFileHandle.prototype
      FileSystemFileHandle.prototype.createSyncAccessHandle = async function () {
        const file = await createSyncAccessHandle.call(this)
        files.add(file)
        return file
      }
      const fail = () => { throw new DOMException('cut off', 'InvalidStateError') }
      const channel = new BroadcastChannel('cut off')
      channel.onmessage = () => {
        for (const file of files) file.read = file.write = file.flush = file.truncate = fail
        channel.postMessage('done')
      }
    }`
    await route.fulfill({ response, body: cutOff + (await response.text()) })
  })
  await page.reload()
  await ready(page)
  const write = (text: string, name = 'a') =>
    page.evaluate(
      async ([text, name]) => {
        const { openSqliteDb, executeSql, executeSelectSql } = window.database
        await openSqliteDb(name, `${name}.db`, ['create table if not exists note (body text)'])
        const written = await executeSql(name, 'insert into note values (?)', [text])
        return { written, found: await executeSelectSql(name, 'select body from note') }
      },
      [text, name] as const,
    )
  await write('之前')
  await page.evaluate(
    () =>
      new Promise((resolve) => {
        const channel = new BroadcastChannel('cut off')
        channel.onmessage = resolve
        channel.postMessage('now')
      }),
  )
  expect(await write('之后')).toEqual({ written: true, found: [{ body: '之前' }, { body: '之后' }] })
  expect(await write('另一个', 'b')).toEqual({ written: true, found: [{ body: '另一个' }] })
})

test('on an iPhone, too, databases open once the page before has let go of them', async ({ phone }) => {
  const page = await phone.open()
  await page.route('**/worker-*.js', async (route) => {
    const response = await route.fetch()
    const held = `{
      const { createSyncAccessHandle } = FileSystemFileHandle.prototype
      const start = performance.now()
      FileSystemFileHandle.prototype.createSyncAccessHandle = async function () {
        if (this.name.startsWith('.') || performance.now() > start + 1000) return createSyncAccessHandle.call(this)
        throw new DOMException('held', 'InvalidStateError')
      }
    }`
    await route.fulfill({ response, body: held + (await response.text()) })
  })
  await page.reload()
  await ready(page)
  expect(await page.evaluate(() => window.database.openSqliteDb('a', 'a.db'))).toBe(true)
})

test('a second window is told, and takes over when the first is closed', async ({ phone }) => {
  const write = (page: Page, text: string) =>
    page.evaluate(async (text) => {
      const { openSqliteDb, executeSql, executeSelectSql } = window.database
      await openSqliteDb('a', 'a.db')
      await executeSql('a', 'create table if not exists note (body text)')
      await executeSql('a', 'insert into note values (?)', [text])
      return executeSelectSql('a', 'select body from note')
    }, text)
  const first = await phone.open()
  await write(first, '第一')
  const second = await phone.window()
  const told = second.getByText('Vemo已在另一个窗口打开')
  await expect(told).toBeVisible()
  expect(await write(first, '又一')).toHaveLength(2)
  await first.close()
  await expect(told).toBeHidden()
  await ready(second)
  expect(await write(second, '第二')).toEqual([{ body: '第一' }, { body: '又一' }, { body: '第二' }])
})
