import type { AppCalls } from '@contract/app'
import type { Handlers } from '../call'

export const app: Handlers<AppCalls> = {
  'app/getAppConfig': () => ({ configVersion: 1, platId: '100' }),
}
