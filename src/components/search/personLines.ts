import type { UserLinker } from './types'

/** A piece of a line; keywords are marked in names only. */
interface Piece {
  text: string
  isName?: boolean
}
const name = (text: string): Piece => ({ text, isName: true })
const words = (text: string): Piece => ({ text })

/** The two lines that tell who was found. */
export function personLines(person: UserLinker): { title: Piece[]; content: Piece[] } {
  const { targetIdentyType: type, targetName, targetNoteName: note, targetOrgName: org } = person
  if (type === 1) {
    const nickname = [words('昵称:'), name(targetName)]
    return note ? { title: [name(note)], content: nickname } : { title: nickname, content: [] }
  }
  if (type !== 2) return { title: [], content: [] }
  return {
    title: note
      ? [name(note), words('(员工名称:'), name(targetName), words(')')]
      : [words('员工名称:'), name(targetName)],
    content: org ? [words('所属组织:'), name(org)] : [],
  }
}

export const plain = (pieces: Piece[]) => pieces.map(({ text }) => text).join('')
