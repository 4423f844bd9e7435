import { mostInList } from '@contract/calls'
import { refuse } from './refuse'

/** As the fields on the phone count, for which an emoji is one. */
export const lengthOf = (text: string) => [...text].length

/** What a person has typed, without the blanks around it; refuses more than fits. */
export function checkedText(text: string, what: string, most: number) {
  const typed = text.trim()
  if (lengthOf(typed) > most) throw refuse(`${what}不超过${most}个字`)
  return typed
}

/** The same for what has to be filled in. */
export function requiredText(text: string, what: string, most: number) {
  const typed = text.trim()
  if (!typed || lengthOf(typed) > most) throw refuse(`${what}须为1至${most}个字`)
  return typed
}

/**
 * The record or list in a text that came as JSON; undefined for any other text. What its fields hold is not checked, but
 * none of them says how it is to be written.
 */
export function parsed(json: string): object | undefined {
  try {
    const value: unknown = JSON.parse(json, (name, part) =>
      /^(toString|valueOf)$/.test(name) ? undefined : part,
    )
    return typeof value === 'object' && value ? value : undefined
  } catch {
    return undefined
  }
}

/** The records in a list that came as JSON. */
export function listIn<Entry extends object>(json: string): Partial<Entry>[] {
  const list = parsed(json)
  if (!Array.isArray(list) || list.length > mostInList) throw refuse('提交的内容有误')
  return list.filter((entry) => typeof entry === 'object' && entry !== null)
}
