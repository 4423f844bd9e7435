import type { Calls } from '@contract/index'
import type { Handlers } from '../call'
import { account } from './account'
import { activity } from './activity'
import { app } from './app'
import { category } from './category'
import { chat } from './chat'
import { contacts } from './contacts'
import { customers } from './customers'
import { finance } from './finance'
import { im } from './im'
import { login } from './login'
import { madeOrder } from './made-order'
import { mall } from './mall'
import { members } from './members'
import { message } from './message'
import { organisation } from './organisation'
import { pay } from './pay'
import { personal } from './personal'
import { providers } from './providers'
import { quickTrade } from './quick-trade'
import { region } from './region'
import { rights } from './rights'
import { shop } from './shop'
import { shopChat } from './shop-chat'
import { storefront } from './storefront'
import { validate } from './validate'

export const areas: Handlers<Calls> = {
  ...account,
  ...activity,
  ...app,
  ...category,
  ...chat,
  ...contacts,
  ...customers,
  ...finance,
  ...im,
  ...madeOrder,
  ...mall,
  ...login,
  ...members,
  ...message,
  ...organisation,
  ...pay,
  ...personal,
  ...providers,
  ...quickTrade,
  ...region,
  ...rights,
  ...shop,
  ...shopChat,
  ...storefront,
  ...validate,
}
