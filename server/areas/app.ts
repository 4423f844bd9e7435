import type { AppCalls } from '@contract/app'
import type { Handlers } from '../call'
import { latestVersion } from '../records/app-version'

export const app: Handlers<AppCalls> = {
  'app/getAppConfig': () => ({ configVersion: 1, platId: '100', imAppId: '1400000000' }),
  'app/getAppVersionLast': ({ ask }) => latestVersion(ask),
}
