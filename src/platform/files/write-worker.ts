import { doTasks } from '../worker-tasks'
import { openFile } from './handles'

export interface Write {
  path: string
  content: Blob
}

interface AccessHandle {
  truncate(size: number): void
  write(content: ArrayBuffer): void
  close(): void
}

doTasks(async ({ path, content }: Write) => {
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
})
