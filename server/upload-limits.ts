import { dayText } from './clock'
import { headerLength, pixelsOf } from './picture-size'
import { refuse } from './refuse'

/** With the status for those who read no replies of the API. */
const tooMuch = (msg: string) => Object.assign(refuse(msg), { statusCode: 413 })

const gigabyte = 1024 ** 3
/** What a person may send in a day: a shop's goods with all their pictures, or twenty long films. */
const mostPerDay = 2 * gigabyte

let today = ''
const sent = new Map<string, number>()

/**
 * Counts what a person is about to send; refuses what is too much for one day, or of unknown length. Gives what takes it back:
 * a phone with a weak network begins the same film many times.
 */
export function countUpload(userAccountNo: string, length: string | undefined) {
  const day = dayText()
  if (day !== today) sent.clear()
  today = day
  const bytes = (sent.get(userAccountNo) ?? 0) + Number(length)
  if (!(bytes <= mostPerDay)) throw tooMuch('您今天上传的文件过多，请明天再试')
  sent.set(userAccountNo, bytes)
  return () => void (day === today && sent.set(userAccountNo, sent.get(userAccountNo)! - Number(length)))
}

/** As many as phone cameras take. Four bytes each is what a phone needs to show them. */
const mostPixels = 70_000_000

/** Refuses a picture that no phone can show without running out of memory, however small its file is. */
export function checkPixels(type: string, start: Buffer) {
  // What does not tell its size in all that time is no picture for a browser either, or made to deceive.
  const pixels = pixelsOf(type, start) ?? (start.length < headerLength ? 0 : Infinity)
  if (pixels > mostPixels) throw tooMuch('图片尺寸过大，请缩小后再上传')
}
