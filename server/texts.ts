import { mostInList } from '@contract/calls'
import { $validate } from '@rules/validate'
import { refuse } from './refuse'

/** What a person has typed, without the blanks around it; refuses more than fits. */
export function checkedText(text: string, what: string, most: number) {
  const typed = text.trim()
  if (typed.length > most) throw refuse(`${what}不超过${most}个字`)
  return typed
}

/** The same for what has to be filled in. */
export function requiredText(text: string, what: string, most: number) {
  const typed = text.trim()
  if (!typed || typed.length > most) throw refuse(`${what}须为1至${most}个字`)
  return typed
}

/** The records in a list that came as JSON. What their fields hold is not checked. */
export function listIn<Entry extends object>(json: string): Partial<Entry>[] {
  const list: unknown = $validate.checkJsonStr(json) ? JSON.parse(json) : undefined
  if (!Array.isArray(list) || list.length > mostInList) throw refuse('提交的内容有误')
  return list.filter((entry) => typeof entry === 'object' && entry !== null)
}
