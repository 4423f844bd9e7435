import type { SmsSent } from '@contract/validate'
import { now } from '../clock'
import { refuse } from '../call'
import { collection } from '../database'
import { digits } from '../random'
import { findByPhone } from './account'

/** What a code is good for. A code for one purpose is worth nothing for another. */
export type SmsPurpose = 'login' | 'bind' | 'unbind' | 'rebind'

interface SmsCode {
  /** Purpose and phone. */
  id: string
  /** Empty once used up. */
  code: string
  sentAt: number
  wrongTries: number
  sentToday: number
}

const lifetime = 5 * 60
const pause = 60
const perDay = 10
const maxWrongTries = 5

export const smsCodes = collection<SmsCode>('smsCode', 'id')

const dayOf = (seconds: number) => new Date(seconds * 1000).toDateString()

export function sendSms(purpose: SmsPurpose, phone: string): SmsSent {
  if (!/^1\d{10}$/.test(phone)) throw refuse('手机号不正确', -100)
  if (findByPhone(phone)?.barred) throw refuse('该手机号已被限制使用', -100)
  const id = `${purpose} ${phone}`
  const last = smsCodes.get(id)
  const rest = last ? last.sentAt + pause - now() : 0
  if (rest > 0) throw refuse(`验证码已发送，请${rest}秒后再试`, 2, { sendSeconds: rest })
  const sentToday = last && dayOf(last.sentAt) === dayOf(now()) ? last.sentToday : 0
  if (sentToday >= perDay) throw refuse('今日获取验证码次数已达上限', -100)
  const code = digits(6)
  smsCodes.add({ id, code, sentAt: now(), wrongTries: 0, sentToday: sentToday + 1 })
  console.log(`sms ${phone} ${code}`)
  return { sendSeconds: pause }
}

/** Refuses a wrong code, also when it was tried too often or too late. */
export function checkSmsCode(purpose: SmsPurpose, phone: string, code: string) {
  const sent = smsCodes.get(`${purpose} ${phone}`)
  const valid = sent?.code && sent.sentAt + lifetime > now() && sent.wrongTries < maxWrongTries
  if (valid && sent.code === code) return sent
  if (valid) smsCodes.change(sent.id, { wrongTries: sent.wrongTries + 1 })
  throw refuse('验证码错误')
}

/** Checks the code and uses it up. */
export const useSmsCode = (purpose: SmsPurpose, phone: string, code: string) =>
  void smsCodes.change(checkSmsCode(purpose, phone, code).id, { code: '' })
