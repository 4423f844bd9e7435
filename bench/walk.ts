// Runs in the measured page.
const painted = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done)))

async function time(go: () => Promise<unknown>) {
  const start = performance.now()
  await go()
  await painted()
  return performance.now() - start
}

export interface Walks {
  /** Milliseconds until the next page is painted, and until this one is painted again. */
  walk(): Promise<{ open: number; back: number }>
  /** There and back many times. */
  walkOften(times: number): Promise<void>
}

export function measured(open: () => Promise<unknown>, back: () => Promise<unknown>): Walks {
  return {
    async walk() {
      const opened = await time(open)
      await new Promise((done) => setTimeout(done, 100))
      return { open: opened, back: await time(back) }
    },
    async walkOften(times) {
      for (let n = 0; n < times; n++) {
        await open()
        await back()
      }
    },
  }
}
