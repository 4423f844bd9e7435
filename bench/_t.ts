Object.assign(window, {
  run: () =>
    new Promise((resolve) => {
      const w = new Worker(new URL('./_tw.ts', import.meta.url), { type: 'module' })
      w.onmessage = (e) => resolve(e.data)
      w.onerror = (e) => resolve(e.message)
      w.postMessage(1)
    }),
})
