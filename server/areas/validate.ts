import type { ValidateCalls } from '@contract/validate'
import type { Handlers } from '../call'
import { sendSms } from '../records/sms-code'

export const validate: Handlers<ValidateCalls> = {
  'validate/getLoginSms': ({ ask }) => sendSms('login', ask.phone),
  'validate/getRegSms': ({ ask }) => sendSms('bind', ask.phone),
}
