import type { OutsideUser, TokenGrant } from '@contract/login'
import { withQuery } from '@rules/addresses'
import { navigateTo, openKept, reLaunch, switchTab } from '@/platform/pages/stack'
import { storage } from '@/platform/storage'
import { toast } from '@/platform/toast'
import { read, replyTo, replyToChange } from './http'
import { clearLoginData, initLoginSuccData } from './loginData'
import { $token } from './token'

/** What a sign-in page shares with this service. */
export interface LoginPage {
  phoneData: string
  verCode: string
  /** A sign-in is under way. */
  isRotate: boolean
  /** The WeChat or QQ account that the binding page gives a phone number. */
  authType?: string
  accessToken?: string
  openId?: string
  /** Starts the count-down to the next SMS code. */
  runCode(seconds: number): void
  /** Lets the person pick a user of WeChat or QQ; nobody when they go back. */
  chooseUser?(users: OutsideUser[]): Promise<OutsideUser | undefined>
}

let page: LoginPage

const noAnswer = () => undefined

function giveUp(text: string) {
  page.isRotate = false
  toast(text)
}

/** Nothing comes back where nothing was asked for. */
function getLoginSms(page: LoginPage, kind: 1 | 2) {
  if (page.phoneData.length === 11) return askLoginSms(page, kind)
  toast('手机号不正确')
}

async function askLoginSms({ phoneData: phone, runCode }: LoginPage, kind: 1 | 2) {
  const path = kind === 1 ? 'validate/getLoginSms' : 'validate/getRegSms'
  const reply = await replyTo(path, { phone }).catch(noAnswer)
  if (!reply) return toast('验证码获取失败')
  const { code, msg, data } = reply
  if (code === 1 || code === 2) {
    runCode(data.sendSeconds)
    // While the person reads the code in their messages, the phone may drop the page.
    storage.set('loginPhone', phone)
  }
  if (code === 1) toast('验证码已发送')
  else toast(code === 2 || code === -100 ? msg : '操作失败')
}

async function phoneLogin() {
  const { phoneData: phone, verCode: smsCode } = page
  page.isRotate = true
  const reply = await replyToChange('login/phoneLogin', { phone, smsCode }, { timeout: 5000 }).catch(noAnswer)
  if (!reply) return giveUp('登录请求失败-1')
  if (reply.code !== 1) return giveUp(reply.msg)
  toast('登录成功')
  await enter(reply.data, phone)
}

/** Signs in with a WeChat or QQ account. One without a phone number gets one on the binding page. */
async function loginAuth(
  authType: string,
  accessToken: string,
  phone: string,
  smsmCode: string,
  openId: string,
) {
  const ask = { authType, accessToken, phone, smsmCode, openId }
  const reply = await replyToChange('login/loginAuth', ask).catch(noAnswer)
  if (!reply) return giveUp('登录错误')
  if (reply.code === 3) return navigateTo(withQuery('/pages/login/reg', { authType, accessToken, openId }))
  if (reply.code !== 1) return giveUp(reply.msg)
  await enter(reply.data, phone)
}

async function chooseUser() {
  const users = await read('login/getOutsideUsers', {}).catch(noAnswer)
  if (users?.length) return page.chooseUser?.(users)
  toast(users ? '无可用的登录授权服务' : '登录发起错误-1')
}

async function openWxLogin() {
  const user = await chooseUser()
  if (!user) return
  const reply = await replyTo('login/getWeixinAccessToken', { code: user.openId }).catch(noAnswer)
  if (!reply) return toast('登录错误')
  if (reply.code !== 1) return toast('微信登录失败')
  await loginAuth('weixin', reply.data.accessToken, '', '', reply.data.openId)
}

async function openQqLogin() {
  const user = await chooseUser()
  if (user) await loginAuth('qq', user.accessToken, '', '', user.openId)
}

async function regLogin() {
  const { isRotate, authType = '', accessToken = '', phoneData, verCode, openId = '' } = page
  if (isRotate) return
  if (phoneData.length !== 11) return toast('手机号格式不正确')
  if (verCode.length !== 6) return toast('验证码为6位数字')
  page.isRotate = true
  await loginAuth(authType, accessToken, phoneData, verCode, openId)
}

async function enter(grant: TokenGrant, phone: string) {
  await clearLoginData()
  $token.setTokenAndRefresh(
    grant.token,
    grant.tokenExpireTime,
    grant.refreshToken,
    grant.refreshTokenExpireTime,
  )
  initLoginSuccData()
  if (phone) storage.set('loginPhone', phone)
  await switchTab('/pages/index/index')
  await openKept()
}

function clearLoginInfo() {
  void clearLoginData()
  return reLaunch('/pages/login/login?type=0')
}

async function loginOut() {
  const reply = await replyTo('login/loginOut', {}, { timeout: 2000 }).catch(noAnswer)
  if (!reply) toast('注销登录失败')
  else if (reply.code === 1) await clearLoginInfo()
}

export const $login = {
  /** From now on the service works on this page. */
  sendThis: (shown: LoginPage) => (page = shown),
  getLoginSms,
  phoneLogin,
  openWxLogin,
  openQqLogin,
  loginAuth,
  regLogin,
  loginOut,
  clearLoginInfo,
  initLoginSuccData,
}
