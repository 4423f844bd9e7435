import type { Page } from '@playwright/test'
import { aid, expect, newPhone, pick, test, topScreen } from '../harness'

/** Leaves the films on a phone as they are when the app is closed while it writes them. */
const emptyFilms = (page: Page) =>
  page.evaluate(async () => {
    let emptied = 0
    async function walk(folder: FileSystemDirectoryHandle) {
      for await (const entry of folder.values())
        if (entry instanceof FileSystemDirectoryHandle) await walk(entry)
        else if (entry.name.endsWith('.mp4')) {
          await (await (entry as FileSystemFileHandle).createWritable()).close()
          emptied++
        }
    }
    await walk(await (await navigator.storage.getDirectory()).getDirectoryHandle('doc'))
    return emptied
  })

test('a film from an iPhone reaches the other phone, is fetched when it is looked at, and plays', async ({
  openPhone,
}) => {
  const phones = [newPhone(), newPhone()] as const
  const [ann, bob] = [await openPhone(phones[0]), await openPhone(phones[1])]
  await aid(ann, 'befriend', { phones: [...phones] })
  await aid(ann, 'say', { from: phones[1], to: phones[0], text: '在吗' })

  await topScreen(ann).getByRole('button', { name: '在吗' }).tap()
  await topScreen(ann).getByRole('button', { name: '更多', exact: true }).tap()
  await pick(ann, topScreen(ann).getByRole('button', { name: '发送视频' }), 'e2e/chat/film.mov')
  await topScreen(bob).getByRole('button', { name: '[视频]' }).tap()
  const film = topScreen(bob).getByRole('button', { name: '视频', exact: true })
  await film.tap()
  await bob.getByRole('button', { name: '播放' }).tap()
  const time = () => bob.locator('video').evaluate((video: HTMLVideoElement) => video.currentTime)
  await expect.poll(time).toBeGreaterThan(0)

  await bob.getByRole('button', { name: '关闭视频' }).tap()
  await bob.getByRole('button', { name: '关闭', exact: true }).tap()
  const width = () => film.locator('img').evaluate((picture: HTMLImageElement) => picture.naturalWidth)
  await expect.poll(width).toBe(160)

  expect(await emptyFilms(bob)).toBe(1)
  await bob.reload()
  await film.tap()
  await bob.getByRole('button', { name: '播放' }).tap()
  await expect.poll(time).toBeGreaterThan(0)
})
