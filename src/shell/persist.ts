import { toast } from '@/platform/toast'
import { CallFailure } from './post'
import { session } from './session'

const hadNoAnswer = (error: unknown) => error instanceof CallFailure && error.code === undefined

const patience = 10_000
const longest = 60_000

/**
 * For what the person waits for: where nothing comes back, they are told after a while, and the phone goes on trying. A line
 * that is cut may have taken the change along all the same, so that is sent once more before it is said to have failed.
 */
export async function persist<Answer>(attempt: () => Promise<Answer>): Promise<Answer> {
  const begun = Date.now()
  let hasBeenCut = false
  // Once they have signed out, nothing comes back, and nobody waits.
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
