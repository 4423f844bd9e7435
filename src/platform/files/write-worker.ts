import { openFile } from './handles'

interface AccessHandle {
  truncate(size: number): void
  write(content: ArrayBuffer): void
  close(): void
}

onmessage = async ({ data: { path, content } }) => {
  try {
    const bytes = await content.arrayBuffer()
    const file = (await openFile(path, true)) as unknown as {
      createSyncAccessHandle(): Promise<AccessHandle>
    }
    const access = await file.createSyncAccessHandle()
    try {
      access.truncate(0)
      access.write(bytes)
    } finally {
      access.close()
    }
    postMessage('')
  } catch (error) {
    postMessage(String(error))
  }
}
