import type { Calls } from '@contract/index'
import type { Handlers } from '../call'
import { account } from './account'
import { app } from './app'
import { chat } from './chat'
import { contacts } from './contacts'
import { customers } from './customers'
import { im } from './im'
import { login } from './login'
import { members } from './members'
import { message } from './message'
import { organisation } from './organisation'
import { personal } from './personal'
import { providers } from './providers'
import { region } from './region'
import { rights } from './rights'
import { storefront } from './storefront'
import { validate } from './validate'

export const areas: Handlers<Calls> = {
  ...account,
  ...app,
  ...chat,
  ...contacts,
  ...customers,
  ...im,
  ...login,
  ...members,
  ...message,
  ...organisation,
  ...personal,
  ...providers,
  ...region,
  ...rights,
  ...storefront,
  ...validate,
}
