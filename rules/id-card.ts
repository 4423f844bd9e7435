import { calendarDate } from './dates'

const provinces = /^(1[1-5]|2[1-3]|3[1-7]|4[1-6]|5[0-4]|6[1-5]|71|8[1-3])/
const weights = [7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2]
const checkDigits = '10X98765432'

const chinese = '[\\u4e00-\\u9fa5]{1,10}'
const legalName = new RegExp(`^${chinese}(·?${chinese}){0,5}$`)

/** Whether the text can be a name on an ID card: Chinese characters, with middle dots between them at most. */
export const isLegalName = (text: string) => text.length > 1 && legalName.test(text)

/** Whether the text can be the number of a mainland ID card: region, date of birth and check digit hold. */
export function isIdCard(text: string) {
  const [, year, month, day] = /^\d{6}(\d{4})(\d{2})(\d{2})\d{3}[\dX]$/i.exec(text) ?? []
  if (!provinces.test(text) || !calendarDate(Number(year), Number(month), Number(day))) return false
  const sum = weights.reduce((sum, weight, index) => sum + weight * Number(text[index]), 0)
  return text[17]!.toUpperCase() === checkDigits[sum % 11]
}
