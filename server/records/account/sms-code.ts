import type { SmsSent } from '@contract/validate'
import { isPhoneNumber } from '@rules/validate'
import { dayText, now } from '../../clock'
import { afterCommit, collection, evenIfRefused } from '../../database'
import { digits } from '../../random'
import { refuse } from '../../refuse'
import { findByPhone } from './account'

/** What a code is good for. A code for one purpose is worth nothing for another. */
export type SmsPurpose = 'login' | 'bind' | 'unbind' | 'rebind' | 'cancel'

interface SmsCode {
  /** Purpose and phone. */
  id: string
  /** Empty once used up. */
  code: string
  /** The person has typed it rightly. */
  checked: boolean
  sentAt: number
  wrongTries: number
  sentToday: number
  /** The day on which it was sent, and the network address that asked for it. */
  day: string
  from: string
}

const lifetime = 5 * 60
const pause = 60
const perDay = 10
const maxWrongTries = 5
/** To how many numbers one network address can have codes sent in a day. Many phones may share it. */
const perAddress = 300

export const smsCodes = collection<SmsCode>('smsCode', 'id', { day: '', from: '' })

export function sendSms(purpose: SmsPurpose, phone: string, from: string): SmsSent {
  if (!isPhoneNumber(phone)) throw refuse('手机号不正确', -100)
  if (findByPhone(phone)?.barred) throw refuse('该手机号已被限制使用', -100)
  const id = `${purpose} ${phone}`
  const last = smsCodes.get(id)
  const rest = last ? last.sentAt + pause - now() : 0
  if (rest > 0) throw refuse(`验证码已发送，请${rest}秒后再试`, 2, { sendSeconds: rest })
  const day = dayText()
  const sentToday = last?.day === day ? last.sentToday : 0
  if (sentToday >= perDay || smsCodes.count({ day, from }) >= perAddress)
    throw refuse('今日获取验证码次数已达上限', -100)
  const code = digits(6)
  smsCodes.add({
    id,
    code,
    checked: false,
    sentAt: now(),
    wrongTries: 0,
    sentToday: sentToday + 1,
    day,
    from,
  })
  afterCommit(() => console.log(`sms ${phone} ${code}`))
  return { sendSeconds: pause }
}

/** The code last sent, unless it was used up, tried too often or is too old. */
function validCode(purpose: SmsPurpose, phone: string) {
  const sent = smsCodes.get(`${purpose} ${phone}`)
  const valid = sent?.code && sent.sentAt + lifetime > now() && sent.wrongTries < maxWrongTries
  return valid ? sent : undefined
}

export function checkSmsCode(purpose: SmsPurpose, phone: string, code: string, msg = '验证码错误') {
  const sent = validCode(purpose, phone)
  if (sent && sent.code === code) return smsCodes.change(sent.id, { checked: true })
  if (sent) evenIfRefused(() => smsCodes.change(sent.id, { wrongTries: sent.wrongTries + 1 }))
  throw refuse(msg)
}

/** Checks the code and uses it up. */
export const useSmsCode = (purpose: SmsPurpose, phone: string, code: string) =>
  void smsCodes.change(checkSmsCode(purpose, phone, code).id, { code: '' })

/** Uses up the code that was checked by an earlier call. */
export function useCheckedSmsCode(purpose: SmsPurpose, phone: string) {
  const sent = validCode(purpose, phone)
  if (!sent?.checked) throw refuse('请先验证手机号')
  smsCodes.change(sent.id, { code: '' })
}
