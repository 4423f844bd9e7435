import type { AppCalls } from '@contract/app'
import { company } from '@rules/company'
import type { Handlers } from '../call'
import { accounts, customerServiceNo } from '../records/account/account'
import { latestVersion } from '../version'

export const app: Handlers<AppCalls> = {
  'app/getAppConfig': () => ({ configVersion: 1, platId: '100', imAppId: '1400000000' }),
  'app/getAppVersionLast': ({ ask }) => latestVersion(ask),
  'app/getPlatCustomerService': () => ({
    customerServiceIm: accounts.get(customerServiceNo)?.imUserId ?? '',
    customerServicePhone: company.hotline,
  }),
}
