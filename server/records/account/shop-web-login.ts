import { withQuery } from '@rules/addresses'
import { now } from '../../clock'
import { collection } from '../../database'
import { secret } from '../../random'
import { refuse } from '../../refuse'

/** A sign-in that a shop's web console asks for by showing the token as a QR code. */
interface ShopWebLogin {
  qrCodeToken: string
  expireTime: number
  /** Who scanned the code; empty until then. */
  userAccountNo: string
  confirmed: boolean
}

export const shopWebLogins = collection<ShopWebLogin>('shopWebLogin', 'qrCodeToken')

export function askShopWebLogin(lifetime = 5 * 60) {
  const qrCodeToken = secret()
  shopWebLogins.add({ qrCodeToken, expireTime: now() + lifetime, userAccountNo: '', confirmed: false })
  return qrCodeToken
}

/** The page on which the phone confirms the sign-in. */
export const shopWebLoginPage = (qrCodeToken: string) =>
  withQuery('/pages/mgr/personal/auth_shopweb_login', { qrCodeToken })

/** Who has scanned the code so far; refuses one that is used up or too old. */
function takerOf(qrCodeToken: string) {
  const login = shopWebLogins.get(qrCodeToken)
  if (!login || login.confirmed || login.expireTime <= now()) throw refuse('二维码已失效')
  return login.userAccountNo
}

/** Whether the person has confirmed this sign-in already. */
function hasConfirmed(qrCodeToken: string, userAccountNo: string) {
  const login = shopWebLogins.get(qrCodeToken)
  return !!login?.confirmed && login.userAccountNo === userAccountNo
}

export function scanShopWebLogin(qrCodeToken: string, userAccountNo: string) {
  if (hasConfirmed(qrCodeToken, userAccountNo)) return { confirmed: true }
  const taker = takerOf(qrCodeToken)
  if (taker && taker !== userAccountNo) throw refuse('二维码已被他人扫描')
  shopWebLogins.change(qrCodeToken, { userAccountNo })
  return { confirmed: false }
}

export function confirmShopWebLogin(qrCodeToken: string, userAccountNo: string) {
  if (hasConfirmed(qrCodeToken, userAccountNo)) return
  if (takerOf(qrCodeToken) !== userAccountNo) throw refuse('请重新扫描二维码')
  shopWebLogins.change(qrCodeToken, { confirmed: true })
}
