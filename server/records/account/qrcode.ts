import type { ActionEvent } from '@contract/action'
import type { IdentityType } from '@contract/account'
import { withQuery } from '@rules/addresses'
import { userCardPage } from '@rules/pages'
import { collection } from '../../database'
import { secret } from '../../random'
import { refuse } from '../../refuse'
import { shopWebLoginPage, shopWebLogins } from './shop-web-login'

/** What a code stands for. */
type Target =
  | { kind: 'identity'; identyType: IdentityType; identyCode: string }
  | { kind: 'organisation'; orgCode: string }
  | { kind: 'join'; orgCode: string; inviteEmpNo: string; applyType: number }

interface Qrcode {
  token: string
  target: Target
}

const qrcodes = collection<Qrcode>('qrcode', 'token')

/** The code for something; the same for as long as it stands for the same. */
const codeOf = (target: Target) => qrcodes.find({ target }) ?? qrcodes.add({ token: secret(), target })

/** The text to draw. */
export const qrcodeText = (origin: string, target: Target) => `${origin}/?qrcode=${codeOf(target).token}`

/** What was scanned: a code, or the address that holds it. */
const tokenIn = (text: string) => text.split('qrcode=').pop()!

/** Whose code was scanned; undefined for any other code. */
export function identityIn(text: string) {
  const target = qrcodes.get(tokenIn(text))?.target
  return target?.kind === 'identity' ? target : undefined
}

/** Whether a code is that of an identity: who has it was shown it, or sent it. */
export const isCodeOf = (token: string, { identyCode }: { identyCode: string }) =>
  identityIn(token)?.identyCode === identyCode

/** The page to which the code of an employee leads. */
export const employeeCodePage = (identyCode: string) =>
  route(codeOf({ kind: 'identity', identyType: 2, identyCode }))

function route({ token: qrcode, target }: Readonly<Qrcode>) {
  switch (target.kind) {
    case 'identity':
      // Employees show their codes to win customers.
      return target.identyType === 2
        ? withQuery('/pages/open/info/employee-biz-info', { orgEmployeeNo: target.identyCode, qrcode })
        : userCardPage({
            source: 1,
            targetIdentyType: 1,
            targetIdentyCode: target.identyCode,
            myIdentyType: 1,
            myOrgCode: '',
          })
    case 'organisation':
      return withQuery('/pages/open/org/org-info', { orgCode: target.orgCode, byCode: 1 })
    case 'join': {
      const { orgCode, inviteEmpNo, applyType } = target
      return withQuery('/pages/open/org/join/join-apply', { orgCode, inviteEmpNo, applyType })
    }
  }
}

/** Where a scanned text leads. One that came as a link (`linked`) signs nobody in on a computer: anybody could have sent it. */
export function scanned(text: string, linked = false): ActionEvent | undefined {
  const token = tokenIn(text)
  const code = qrcodes.get(token)
  if (code) return { actionType: 'navigateTo', actionContent: route(code) }
  if (!shopWebLogins.get(token)) return
  if (linked) throw refuse('请用Vemo的“扫一扫”扫描此二维码')
  return { actionType: 'navigateTo', actionContent: shopWebLoginPage(token) }
}
