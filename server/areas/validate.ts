import type { ValidateCalls } from '@contract/validate'
import type { Handlers } from '../call'
import { sendSms } from '../records/account/sms-code'

export const validate: Handlers<ValidateCalls> = {
  'validate/getLoginSms': ({ ask, from }) => sendSms('login', ask.phone, from),
  'validate/getRegSms': ({ ask, from }) => sendSms('bind', ask.phone, from),
}
