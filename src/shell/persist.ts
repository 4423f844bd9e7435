import { toast } from '@/platform/toast'
import { hadNoAnswer } from './post'
import { session } from './session'

const patience = 10_000
const longest = 60_000

/**
 * Tries a call again, for up to a minute, while no answer comes; after ten seconds the person is told that it goes on. A lost
 * connection allows one more try: the server may have made the change.
 */
export async function persist<Answer>(attempt: () => Promise<Answer>): Promise<Answer> {
  const begun = Date.now()
  let hasBeenCut = false
  // Who has signed out waits for nothing.
  const samePerson = session.begin()
  let takeBack = () => {}
  const slow = setTimeout(() => {
    if (samePerson()) takeBack = toast('网络较慢，正在继续尝试', { duration: longest })
  }, patience)
  try {
    for (;;) {
      const from = Date.now()
      try {
        return await attempt()
      } catch (error) {
        if (!hadNoAnswer(error) || hasBeenCut || Date.now() - begun >= longest) throw error
        hasBeenCut = Date.now() - from < patience
      }
    }
  } finally {
    clearTimeout(slow)
    takeBack()
  }
}
