const textOf = (value: unknown) => String(value ?? '')
const matches = (pattern: RegExp) => (value: unknown) => pattern.test(textOf(value))
const monthAndDay = '(0\\d|1[0-2])([0-2]\\d|3[01])'

/** The checks of forms and page parameters. Each takes a text or a number and never throws. */
export const $validate = {
  /** Also true for blanks and for the texts "null" and "undefined", which page parameters may hold. 0 and false are values. */
  isEmpty: (value: unknown) => value === 'undefined' || /^(null)?$/i.test(textOf(value).trim()),
  isTelephone: matches(/^(0\d{2,3}-)?([2-9]\d{6,7})+(-\d{1,4})?$/),
  /** Tests the start only: anything may follow the eleven digits. */
  isMobilePhone: matches(/^(\(\d{3}\)|\d{3}-)?1\d{10}/),
  isEmail: matches(/^\w+([-.]\w+)*@[A-Za-z0-9]+([.-][A-Za-z0-9]+)*\.[A-Za-z0-9]+$/),
  isChines: matches(/^[\u4e00-\u9fa5]+$/),
  /** The shape of an ID number without its check digit; `isIdCard` tests a real one. */
  isCardNo: matches(new RegExp(`^[1-9](\\d{7}${monthAndDay}|\\d{5}[1-9]\\d{3}${monthAndDay}\\d)\\d{3}$`)),
  checkTime: matches(/^([01]\d|2[0-4]):[0-5]\d:[0-5]\d$/),
  checkLetOrNum: matches(/^[A-Za-z_]\w*$/),
  checkNumber: matches(/^[1-9]\d*$/),
  checkIntAndFloat: matches(/^\d+(\.\d+)?$/),
  /** At most one decimal place; a final point is accepted. */
  checkFloat: matches(/^\d+[.\d]?\d?$/),
  checkNumberZero: matches(/^(0|[1-9]\d*)$/),
  /** An amount with at most two decimal places. */
  checkDoublePrice(value: unknown, refuseZero = false) {
    const text = textOf(value)
    if (!refuseZero && ['0', '0.0', '0.00'].includes(text)) return true
    if (Number(text) <= 0) return false
    return /^(0\.\d{1,2}|[1-9]\d{0,10}\.?\d{0,2})$/.test(text)
  },
  checkSpace: matches(/\s/),
  checkJsonStr(value: unknown) {
    if (typeof value !== 'string') return false
    try {
      const parsed = JSON.parse(value)
      return typeof parsed === 'object' && parsed !== null
    } catch {
      return false
    }
  },
}

/** Whether a text is a mobile number and nothing else, as the server takes it. */
export const isPhoneNumber = (text: string) => /^1\d{10}$/.test(text)

/** A mobile number as it is kept; phones copy it as "+86 138 0000 0002", with signs around that nobody sees. */
export const numberIn = (text: string) => text.replace(/\D/g, '').replace(/^(00)?86(?=1\d{10}$)/, '')

/** What is wrong first, told by the first check that has not passed. */
export const firstFailure = (checks: [passed: unknown, fault: string][]) =>
  checks.find(([passed]) => !passed)?.[1]
