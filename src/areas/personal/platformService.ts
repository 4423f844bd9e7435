import { company } from '@rules/company'
import { makePhoneCall } from '@/platform/phone'
import { read } from '@/shell/http'

/** The platform's customer service. It is asked for when a page opens; who taps at once waits for it. */
export function platformService() {
  const service = read('app/getPlatCustomerService', {}).catch(() => undefined)
  return {
    service,
    call: async () => makePhoneCall((await service)?.customerServicePhone || company.hotline),
  }
}
