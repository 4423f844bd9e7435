import type { $fileUtil, downloadFile, keepTemporary } from '@/platform/files'
import type { cache_file_util } from '@/shell/fileCache'
import { createServer, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { expect, test } from '../harness'

declare const files: typeof $fileUtil &
  typeof cache_file_util & { downloadFile: typeof downloadFile; keepTemporary: typeof keepTemporary }

test.beforeEach(async ({ page }) => {
  await page.addInitScript(() => {
    localStorage.token = '"t"'
    localStorage.tokenExpireTime = '9999999999'
  })
  await page.route('**/checkLoginState', (route) => route.fulfill({ json: { code: 1, msg: '', data: null } }))
  await page.goto('/e2e/files')
  await page.waitForFunction(() => 'files' in window)
})

test('files are written, read, copied, moved and removed, and stay over a reload', async ({ page }) => {
  const written = await page.evaluate(async () => [
    await files.updateFile('_doc/a/note.txt', false, 'x'),
    await files.updateFile('_doc/a/note.txt', true, 'long text'),
    await files.updateFile('a/note.txt', true, '[1]'),
    await files.createFile('_doc/a/note.txt'),
    await files.copyFileToDir('_doc/a/note.txt', '_doc/b/', 'copy.txt'),
    await files.moveFileToDir('_doc/a/note.txt', '_doc/b/', ''),
    await files.updateFile('_doc/../secret', true, 'x'),
  ])
  expect(written).toEqual([false, true, true, true, true, true, false])
  await page.reload()
  await page.waitForFunction(() => 'files' in window)
  const read = await page.evaluate(async () => [
    (await files.getFileInfo('_doc/b/note.txt', false, true)).fileContent,
    (await files.getDirectoryFiles('_doc/b/')).map((entry) => entry.name).sort(),
    await files.checkFileExists('_doc/a/note.txt'),
    await files.getFileSize('_doc/a/note.txt'),
    await files.deletDiretory('_doc/b/'),
    await files.deletDiretory('_doc/b/'),
    await files.getDirectoryFiles('_doc/b/'),
  ])
  expect(read).toEqual([[1], ['copy.txt', 'note.txt'], false, 1000, true, false, []])
})

test('pictures are told from other files, and the build has its own', async ({ page }) => {
  const told = await page.evaluate(async () => {
    const text = files.keepTemporary(new Blob(['no picture']), 'jpg')
    return [
      await files.checkMediaFileExist('_www/icon-192.png', 'image'),
      await files.checkMediaFileExist('_www/icon-192.png', 'audio'),
      await files.checkMediaFileExist(text, 'image'),
      await files.checkFileExists(text),
      (await files.getImageInfo('_www/icon-192.png'))?.width,
      await files.checkFileExists('_www/nothing.png'),
    ]
  })
  expect(told).toEqual([true, false, false, true, 192, false])
})

test('a download counts only when all of it has come; the cache is measured and emptied', async ({
  page,
  top,
}) => {
  await page.route('**/broken.png', (route) => route.fulfill({ status: 500, body: 'half' }))
  const result = await page.evaluate(async () => {
    const progress: number[] = []
    const shown = { cacheFileSize: 0 }
    const done = [
      await files.downloadFile('/broken.png', '_doc/cache/img/a.png'),
      await files.checkFileExists('_doc/cache/img/a.png'),
      await files.downloadFile('/icon-512.png', '_doc/cache/img/a.png', {
        onProgress: (part) => progress.push(part),
      }),
      await files.downImLogo('/icon-192.png', '_doc/cache/img/a.png'),
    ]
    await files.updateFile(
      '_doc/cache/b',
      true,
      'x'.repeat(1234567 - (await files.getFileSize('_doc/cache/img/a.png'))),
    )
    await files.calculateCacheSize(shown)
    files.clearCahce(2)
    return { done, last: progress.at(-1), size: shown.cacheFileSize }
  })
  expect(result).toEqual({ done: [false, false, true, false], last: 1, size: 1.18 })
  await expect(page.getByText('缓存清理成功')).toBeVisible()
  expect(await page.evaluate(() => files.checkFileExists('_doc/cache/b'))).toBe(false)
  await expect(top).toBeVisible()
})

test('who clears a cache that is empty already is told that it is clean', async ({ page }) => {
  await page.evaluate(() => files.clearCahce(2))
  await expect(page.getByText('缓存清理成功')).toBeVisible()
})

test('a wrong path removes nothing, and the files of the build stay as they are', async ({ page }) => {
  const answers = await page.evaluate(async () => {
    await files.updateFile('_doc/chat/photo.txt', true, 'x')
    return [
      await files.deleteFile(''),
      await files.deleteFile('_doc/chat/'),
      await files.deletDiretory('_doc/'),
      await files.updateFile('_www/icon-192.png', true, 'x'),
      await files.deleteFile('_www/icon-192.png'),
      await files.checkFileExists('_doc/chat/photo.txt'),
      await files.deleteFile('_doc/chat/photo.txt'),
    ]
  })
  expect(answers).toEqual([false, false, false, false, false, true, true])
})

test('files are kept also where only a worker may write', async ({ page }) => {
  const read = await page.evaluate(async () => {
    delete (FileSystemFileHandle.prototype as Partial<FileSystemFileHandle>).createWritable
    const texts = ['long text', '短', '最后']
    const written = texts.map((text) => files.updateFile('_doc/a.txt', true, text))
    return [await Promise.all(written), (await files.getFileInfo('_doc/a.txt')).fileContent]
  })
  expect(read).toEqual([[true, true, true], '最后'])
})

test('what a full phone cannot keep is there until the app is closed', async ({ page, baseURL }) => {
  const session = await page.context().newCDPSession(page)
  await session.send('Storage.overrideQuotaForOrigin', { origin: baseURL!, quotaSize: 1000 })
  const done = await page.evaluate(async () => [
    await files.updateFile('_doc/a.txt', true, 'x'.repeat(10000)),
    await files.downloadFile('/icon-512.png', '_doc/a.png'),
    await files.checkMediaFileExist('_doc/a.png', 'image'),
  ])
  expect(done).toEqual([false, true, true])
  await page.reload()
  await page.waitForFunction(() => 'files' in window)
  expect(await page.evaluate(() => files.checkFileExists('_doc/a.png'))).toBe(false)
})

test('a recording tells how long it is', async ({ page }) => {
  await page.getByText('文件').click()
  const info = await page.evaluate(async () => {
    const context = new AudioContext()
    const microphone = context.createMediaStreamDestination()
    const tone = context.createOscillator()
    tone.connect(microphone)
    tone.start()
    const recorder = new MediaRecorder(microphone.stream)
    const parts: Blob[] = []
    recorder.ondataavailable = ({ data }) => parts.push(data)
    recorder.start(200)
    setTimeout(() => recorder.stop(), 1000)
    await new Promise((resolve) => (recorder.onstop = resolve))
    return files.getAudioInfo(files.keepTemporary(new Blob(parts), 'webm'))
  })
  expect(info!.duration).toBeGreaterThan(0.5)
  expect(info!.duration).toBeLessThan(5)
})

test('a download may be slow, but neither stop nor break off', async ({ page }) => {
  const parts: Record<string, (response: ServerResponse) => void> = {
    '/slow': (response) => {
      for (let part = 1; part <= 6; part++) setTimeout(() => response.write('12345'), part * 300)
      setTimeout(() => response.end(), 2000)
    },
    '/stops': (response) => response.write('12345'),
    '/breaks': (response) => response.write('12345', () => setTimeout(() => response.destroy(), 100)),
  }
  const server = createServer((request, response) => {
    response.writeHead(200, { 'access-control-allow-origin': '*', 'content-length': 30 })
    parts[request.url!]!(response)
  }).listen(0)
  const address = `http://localhost:${(server.address() as AddressInfo).port}`
  const answers = await page.evaluate(async (address) => {
    const answers: unknown[] = []
    for (const part of ['/slow', '/stops', '/breaks'])
      answers.push(await files.downloadFile(address + part, '_doc/a.txt', { timeout: 1500 }))
    return [...answers, await files.getFileSize('_doc/a.txt')]
  }, address)
  server.closeAllConnections()
  server.close()
  expect(answers).toEqual([true, false, false, 30])
})
