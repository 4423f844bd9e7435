// Labels and tests for local dates. Each takes the present moment last, so that it can be tested.

const twoDigits = (number: number) => String(number).padStart(2, '0')
/** Midnight of the date, or of a day that many days later. */
const dayOf = (date: Date, later = 0) =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate() + later).getTime()
const monthOf = (date: Date) => date.getFullYear() * 12 + date.getMonth()

/** The date of these numbers; undefined when the calendar has none, such as 30 February. */
export function calendarDate(year: number, month: number, day: number) {
  const date = new Date(year, month - 1, day)
  const exists = date.getFullYear() === year && date.getMonth() === month - 1 && date.getDate() === day
  return exists ? date : undefined
}

export const isToday = (date: Date, now = new Date()) => dayOf(date) === dayOf(now)
export const isYestoday = (date: Date, now = new Date()) => dayOf(date) === dayOf(now, -1)
export const isMonth = (date: Date, now = new Date()) => monthOf(date) === monthOf(now)
export const isPreMonth = (date: Date, now = new Date()) => monthOf(date) === monthOf(now) - 1
export const isCurrentYear = (date: Date, now = new Date()) => date.getFullYear() === now.getFullYear()

/** Weeks run from Monday to Sunday. */
export function isWeekNow(time: Date | number, now = new Date()) {
  const sinceMonday = (now.getDay() + 6) % 7
  return Number(time) >= dayOf(now, -sinceMonday) && Number(time) < dayOf(now, 7 - sinceMonday)
}

/** 08:05 */
export const getTime = (date: Date) => `${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`
/** 03-09 */
export const getMonthDate = (date: Date, separator = '-') =>
  twoDigits(date.getMonth() + 1) + separator + twoDigits(date.getDate())
/** 2026-03-09 */
export const getDate = (date: Date) => `${date.getFullYear()}-${getMonthDate(date)}`
/** 2026-03-09 08:05 */
export const getFullDate = (date: Date) => `${getDate(date)} ${getTime(date)}`

const china = 8 * 60
/** 2026-03-09 08:05, as clocks in China have it. The server tells its times so. */
export const chinaTime = (date: Date) =>
  new Date(date.getTime() + china * 60_000).toISOString().slice(0, 16).replace('T', ' ')
/** Shows the times in a reply, in fields such as `createTime`, by this phone's clock. */
export const toOwnTimes = (json: string) =>
  new Date().getTimezoneOffset() === -china
    ? json
    : json.replace(
        /("\w*(?:Time|Date|Between)":")(\d{4}-\d\d-\d\d) (\d\d:\d\d)/g,
        (_, field, day, time) => field + getFullDate(new Date(`${day}T${time}+08:00`)),
      )

/** 2026年3月 */
export const getYearMothDate = (date: Date) => `${date.getFullYear()}年${date.getMonth() + 1}月`

/** The label of a chat message, as short as the day allows. */
export function getChatDate(date: Date, now = new Date()) {
  if (isToday(date, now)) return getTime(date)
  if (isYestoday(date, now)) return `昨天 ${getTime(date)}`
  return isCurrentYear(date, now) ? `${getMonthDate(date)} ${getTime(date)}` : getFullDate(date)
}

/** The same for a time in Unix seconds; empty for 0, which stands for none. */
export const getChatTime = (seconds: number, now = new Date()) =>
  seconds ? getChatDate(new Date(seconds * 1000), now) : ''

/** How long ago an order was made, in a word; empty for earlier years. */
export function getQuickOrderDate(date: Date, now = new Date()) {
  if (isToday(date, now)) return '今天'
  if (isYestoday(date, now)) return '昨天'
  if (isMonth(date, now)) return '本月'
  if (isPreMonth(date, now)) return '上月'
  return isCurrentYear(date, now) ? '今年' : ''
}

/** Full years since a birth date such as 1990-03-09, or what is wrong with it. */
export function getAge(birthDate: string, now = new Date()) {
  const [year = NaN, month = NaN, day = NaN] = birthDate.split('-').map(Number)
  const birth = calendarDate(year, month, day)
  if (!birth) return '输入的日期格式错误！'
  const years = now.getFullYear() - year
  if (years < 0) return '出生日期晚于今天，数据有误'
  const birthdayToCome = getMonthDate(now) < getMonthDate(birth)
  return years > 0 && birthdayToCome ? years - 1 : years
}
