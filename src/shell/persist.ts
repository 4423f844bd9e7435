import { toast } from '@/platform/toast'
import { CallFailure } from './post'

const hadNoAnswer = (error: unknown) => error instanceof CallFailure && error.code === undefined

/**
 * For a change of which the person would read that it has failed: where no answer comes it may be done all the same, so it is
 * asked for again first. It counts once.
 */
export const askAgain = <Answer>(change: () => Promise<Answer>) =>
  change().catch((error) => {
    if (!hadNoAnswer(error)) throw error
    return change()
  })

const patience = 10_000
const longest = 60_000

/**
 * For what the person waits for: where nothing comes back, they are told after a while, and the phone goes on trying. A line
 * that is cut fails at once.
 */
export async function persist<Answer>(attempt: () => Promise<Answer>): Promise<Answer> {
  const begun = Date.now()
  let takeBack = () => {}
  const slow = setTimeout(() => {
    takeBack = toast('网络较慢，正在继续尝试', { duration: longest })
  }, patience)
  try {
    for (;;) {
      const from = Date.now()
      try {
        return await attempt()
      } catch (error) {
        const wasCut = Date.now() - from < patience
        if (!hadNoAnswer(error) || wasCut || Date.now() - begun >= longest) throw error
      }
    }
  } finally {
    clearTimeout(slow)
    takeBack()
  }
}
