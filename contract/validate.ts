/** Asking for an SMS code. Code 1 and 2 carry the seconds until the next may be asked for. */
export interface SmsSent {
  sendSeconds: number
}

export interface ValidateCalls {
  'validate/getLoginSms': { ask: { phone: string }; data: SmsSent }
  'validate/getRegSms': { ask: { phone: string }; data: SmsSent }
}
