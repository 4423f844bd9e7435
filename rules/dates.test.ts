import { expect, test } from 'vitest'
import * as dates from './dates'

const at = (text: string) => new Date(text.replaceAll('-', '/'))

test.each([
  // now, date, chat label, order label
  ['2026-03-09 12:00', '2026-03-09 00:00', '00:00', '今天'],
  ['2026-03-09 12:00', '2026-03-08 23:59', '昨天 23:59', '昨天'],
  ['2026-03-09 12:00', '2026-03-07 08:05', '03-07 08:05', '本月'],
  ['2026-03-09 12:00', '2026-02-28 08:05', '02-28 08:05', '上月'],
  ['2026-03-09 12:00', '2026-01-31 08:05', '01-31 08:05', '今年'],
  ['2026-03-09 12:00', '2025-03-09 08:05', '2025-03-09 08:05', ''],
  ['2026-03-01 00:00', '2026-02-28 08:05', '昨天 08:05', '昨天'],
  ['2026-03-31 12:00', '2026-02-01 08:05', '02-01 08:05', '上月'],
  ['2026-01-01 00:10', '2025-12-31 23:50', '昨天 23:50', '昨天'],
  ['2026-01-15 12:00', '2025-12-15 08:05', '2025-12-15 08:05', '上月'],
  ['2026-01-15 12:00', '2024-12-15 08:05', '2024-12-15 08:05', ''],
])('at %s, %s is labelled "%s" in chats and "%s" in orders', (now, date, chat, order) => {
  expect(dates.getChatDate(at(date), at(now))).toBe(chat)
  expect(dates.getQuickOrderDate(at(date), at(now))).toBe(order)
})

// 9 March 2026 is a Monday
test.each([
  ['2026-03-09 00:00', '2026-03-09 00:00', true],
  ['2026-03-09 00:00', '2026-03-15 23:59', true],
  ['2026-03-15 23:00', '2026-03-09 00:00', true],
  ['2026-03-15 23:00', '2026-03-08 23:59', false],
  ['2026-03-15 23:00', '2026-03-16 00:00', false],
])('at %s, %s lies in this week: %s', (now, date, expected) => {
  expect(dates.isWeekNow(at(date), at(now))).toBe(expected)
  expect(dates.isWeekNow(at(date).getTime(), at(now))).toBe(expected)
})

test.each([
  ['1990-03-09', 36],
  ['1990-03-10', 35],
  ['1990-3-8', 36],
  ['1990-04-01', 35],
  ['1990-02-28', 36],
  ['2025-12-31', 0],
  ['2026-12-31', 0],
  ['2027-01-01', '出生日期晚于今天，数据有误'],
  ['1990-02-30', '输入的日期格式错误！'],
  ['1990-03', '输入的日期格式错误！'],
  ['', '输入的日期格式错误！'],
])('on 9 March 2026, who was born on "%s" is %s', (birthDate, age) =>
  expect(dates.getAge(birthDate, at('2026-03-09 12:00'))).toBe(age),
)

test('months have one label each', () => {
  const labels = ['2026-03-01', '2026-03-31', '2025-03-01', '2026-11-01'].map((day) =>
    dates.getYearMothDate(at(day)),
  )
  expect(labels).toEqual(['2026年3月', '2026年3月', '2025年3月', '2026年11月'])
})

test('month and day take another separator', () =>
  expect(dates.getMonthDate(at('2026-3-9'), '/')).toBe('03/09'))

test('the times of a reply are shown by the clock of this phone, what people have typed as it is', () => {
  const own = dates.getFullDate(new Date('2026-03-09T08:05+08:00'))
  const reply = {
    createTime: '2026-03-09 08:05:30',
    note: '2026-03-09 08:05',
    quoted: '"time":"2026-03-09 08:05',
  }
  expect(JSON.parse(dates.toOwnTimes(JSON.stringify(reply)))).toEqual({ ...reply, createTime: `${own}:30` })
  expect(dates.chinaTime(new Date('2026-03-08T16:05Z'))).toBe('2026-03-09 00:05')
})
