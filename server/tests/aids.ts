import type { WsMessage } from '@contract/commands'
import type { TokenGrant } from '@contract/login'
import type { PushPayload } from '@contract/push'
import type { FastifyInstance } from 'fastify'
import { now } from '../clock'
import { clearRecords, transaction } from '../database'
import { send } from '../im/messages'
import { newNo } from '../random'
import { command } from '../reach'
import { bar, changeAccount, findByPhone, register, type Account } from '../records/account/account'
import { employeeCodePage } from '../records/account/qrcode'
import { addReceiverAddress } from '../records/account/receiver-address'
import { expireTokens, pushTo, sessions, endSession, startSession } from '../records/account/session'
import { askShopWebLogin } from '../records/account/shop-web-login'
import { smsCodes, type SmsPurpose } from '../records/account/sms-code'
import { addSampleApply } from '../records/applying/org-apply'
import { serve, services } from '../records/contacts/customer'
import { befriend } from '../records/contacts/friend'
import { setRefusal } from '../records/contacts/refusal'
import { identityOf, ownerOf, personal } from '../records/identity/identity'
import { notify } from '../records/identity/notice'
import { employees } from '../records/organisation/employee'
import { payments } from '../records/trade/money/payment'
import { seedOnce } from '../seed'
import { offer, plainSku, sell, type Offer } from '../seed/goods'
import { order, type Reached } from '../seed/orders'
import { orderInChat, sellInChats, type Ordered } from '../seed/quick-trade'
import { supplyAll } from '../seed/supply'
import { settings } from '../settings'
import { newOrganisation } from './test-organisation'

function accountNo(phone: string) {
  const account = findByPhone(phone)
  if (!account) throw new Error(`Nobody has the phone number ${phone}`)
  return account.userAccountNo
}

/** A person, or the organisation for which an employee buys. */
type Buyer = { phone: string } | { buyerNo: string }
const buyerOf = (buyer: Buyer) =>
  'phone' in buyer ? personal(findByPhone(buyer.phone)!) : identityOf(2, buyer.buyerNo)

/** What browser tests may do behind the screens: each is called with one record and answers with another. */
const aids = {
  /** The last code that was sent; empty once it is used up. */
  smsCode: (ask: { phone: string; purpose?: SmsPurpose }): { code: string } => ({
    code: smsCodes.get(`${ask.purpose ?? 'login'} ${ask.phone}`)?.code ?? '',
  }),
  /** Signs a person in without a code; an unknown number is registered. */
  signIn: ({ phone }: { phone: string }): TokenGrant =>
    startSession((findByPhone(phone) ?? register({ phone })).userAccountNo),
  command({ phone, ...message }: { phone: string } & WsMessage) {
    command(accountNo(phone), message.bizSign, message.bizParam)
  },
  push({ phone, ...payload }: { phone: string } & PushPayload) {
    pushTo(accountNo(phone), payload)
  },
  befriend({ phones: [one, other] }: { phones: [string, string] }) {
    befriend(personal(findByPhone(one)!), personal(findByPhone(other)!))
  },
  /** An employee's organisation serves a person, or the organisation of another employee, from now on. */
  serve({ orgEmployeeNo, ...customer }: { orgEmployeeNo: string } & Buyer) {
    const { serviceId } = serve(identityOf(2, orgEmployeeNo), buyerOf(customer))
    return { serviceId }
  },
  /** The page to which the code of an employee leads. */
  employeeCode: ({ orgEmployeeNo }: { orgEmployeeNo: string }): { route: string } => ({
    route: employeeCodePage(orgEmployeeNo),
  }),
  /** An organisation has these goods to supply. */
  offer({ orgCode, goods }: { orgCode: string; goods: Offer[] }) {
    offer(orgCode, goods)
  },
  /** The same goods stand in its shop; gives a code of each by which it can be bought. */
  sell: ({ orgCode, goods }: { orgCode: string; goods: Offer[] }) => ({
    skuCodes: sell(orgCode, goods).map(plainSku),
  }),
  /** A person has bought so many of one kind of goods, so many days ago. */
  order({
    phone,
    skuCode,
    num,
    days,
    reached,
  }: {
    phone: string
    skuCode: string
    num: number
    days?: number
    reached: Reached
  }) {
    const { userAccountNo } = findByPhone(phone)!
    const street = { areaId: '330106008', address: '龙井路1号' }
    addReceiverAddress(userAccountNo, { truename: '何佳怡', mobilePhone: '13800000009', ...street })
    return { shopOrderCode: order(userAccountNo, [[skuCode, num]], days, reached) }
  },
  /** An employee sells something in a chat, to a person or to the organisation of another employee. */
  quickOrder({
    sellerNo,
    name,
    price,
    days = 0,
    happened,
    ...by
  }: { sellerNo: string; name: string; price: number } & Pick<Partial<Ordered>, 'days' | 'happened'> &
    Buyer) {
    const buyer = buyerOf(by)
    const seller = employees.get(sellerNo)!
    const street = { areaId: '330106008', address: '龙井路1号' }
    addReceiverAddress(ownerOf(buyer), { truename: '何佳怡', mobilePhone: '13800000009', ...street })
    const codes = sellInChats(seller.orgCode, [[name, ['罐装', 1, price]]])
    return { quickOrderCode: orderInChat({ seller, codes, buyer, wanted: { 罐装: 1 }, days, happened }) }
  },
  /** What a person has paid, and is still on its way, comes in so many seconds. */
  moneyComes({ phone, seconds }: { phone: string; seconds: number }) {
    for (const { paySerialCode, dueAt } of payments.filter({ payer: accountNo(phone) }))
      if (dueAt !== null) payments.change(paySerialCode, { dueAt: now() + seconds })
  },
  /** All that an organisation offers is open to one of its customers. */
  supply({ serviceId }: { serviceId: string }) {
    supplyAll(services.get(serviceId)!)
  },
  /** A person writes to another one, who may write to them; with a card, that is sent in place of a text. */
  say({ from, to, text, card }: { from: string; to: string; text: string; card?: object }) {
    const [sender, receiver] = [from, to].map((phone) => findByPhone(phone)!.imUserId) as [string, string]
    // As a phone would name it: chats are sorted by these names, too.
    const ID = `${Date.now().toString(36).padStart(9, '0')}-${newNo()}`
    const message = { ID, to: receiver, cloudCustomData: card ? JSON.stringify(card) : '' }
    const payload = { data: text, description: '', extension: '' }
    send(
      sender,
      card ? { ...message, type: 'custom', payload } : { ...message, type: 'text', payload: { text } },
    )
  },
  /** The first person refuses the messages of the second, or takes them again. */
  refuse({ phones: [one, other], refused }: { phones: [string, string]; refused: boolean }) {
    setRefusal(personal(findByPhone(one)!), personal(findByPhone(other)!), refused)
  },
  /** Gives a person notices, the last one the newest. */
  notify({ phone, notices }: { phone: string; notices: Parameters<typeof notify>[1][] }) {
    const person = personal(findByPhone(phone)!)
    for (const notice of notices) notify(person, notice)
  },
  changeAccount({ phone, ...fields }: { phone: string } & Partial<Omit<Account, 'phone'>>) {
    changeAccount(accountNo(phone), fields)
  },
  /** The platform has returned what a person sent to found an organisation. */
  applyInVain({ phone, ...apply }: { phone: string; orgName: string; refuseReason: string }) {
    addSampleApply(accountNo(phone), apply)
  },
  /** An organisation of one test alone, with every business open and a new person in each role. */
  newOrganisation,
  /** The token of a sign-in that a shop's web console has just asked for. */
  askShopWebLogin: (): { qrCodeToken: string } => ({ qrCodeToken: askShopWebLogin() }),
  bar({ phone }: { phone: string }) {
    bar(accountNo(phone))
  },
  expireTokens({ phone, kinds }: { phone: string; kinds: ('access' | 'refresh')[] }) {
    expireTokens(accountNo(phone), kinds)
  },
  /** The next check of a login is answered with "cannot tell". */
  loginStateUndecided() {
    settings.loginStateUndecided = true
  },
  /** Forgets everything, signs everybody out and begins again with the sample data. */
  reset() {
    for (const session of sessions.all()) endSession(session.sessionId)
    clearRecords()
    seedOnce()
  },
}

export type TestAids = typeof aids

/** Answers on this machine only, and only while test aids are switched on. */
export function serveTestAids(app: FastifyInstance) {
  const handlers: Record<string, (ask: never) => unknown> = aids
  app.post<{ Params: { name: string } }>('/test-aids/:name', async ({ ip, params, body }, reply) => {
    const aid = Object.hasOwn(handlers, params.name) && handlers[params.name]
    if (!aid || !/^(::ffff:)?127\.|^::1$/.test(ip)) return reply.callNotFound()
    return transaction(() => aid(body as never)) ?? {}
  })
}
