import { getYearMothDate, isWeekNow } from '@rules/dates'

/** Messages in the order given, by their week or month. */
export function groupByTime<Message extends { time: number }>(
  messages: readonly Message[],
  now = new Date(),
) {
  const groups = new Map<string, Message[]>()
  for (const message of messages) {
    const date = new Date(message.time * 1000)
    const timeShow = isWeekNow(date, now) ? '本周' : getYearMothDate(date)
    groups.set(timeShow, [...(groups.get(timeShow) ?? []), message])
  }
  return [...groups].map(([timeShow, messageList]) => ({ timeShow, messageList }))
}
