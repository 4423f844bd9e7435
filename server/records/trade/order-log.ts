import type { QuickOrderLog } from '@contract/quick-trade/order'
import { timeText } from '../../clock'
import { collection } from '../../database'
import { newNo } from '../../random'

/** A step of an order, or of a request about one. */
interface Step extends QuickOrderLog {
  stepNo: string
  /** That of the order, or of the request. */
  code: string
}

const steps = collection<Step>('orderStep', 'stepNo')
steps.listedBy(['code'])

export const noteStep = (code: string, title: string, content = '') =>
  steps.add({ stepNo: newNo(), code, title, content, createTime: timeText() })

/** The newest first. */
export const stepsOf = (code: string, most = 200): QuickOrderLog[] =>
  steps.newest({ code }, most).map(({ title, content, createTime }) => ({ title, content, createTime }))
