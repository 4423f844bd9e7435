import type { SettleOrder } from '@contract/finance'
import { companyBank } from '@rules/company'
import { keepContent } from '../../../files'

const escaped = (text: string) => text.replace(/[&<>]/g, (sign) => `&#${sign.charCodeAt(0)};`)

/** There is no bank here: this draws the slip that one gives for a transfer to a seller. Gives the picture's address. */
export function bankSlip(settled: Omit<SettleOrder, 'settleProof'>) {
  const rows = [
    ['交易流水号', settled.settleBankSerialCode],
    ['交易时间', `${settled.settleTime}（北京时间）`],
    ['付款户名', companyBank.bankAccountName],
    ['付款账号', companyBank.bankAccountNo],
    ['收款户名', settled.bankAccountName],
    ['收款账号', settled.bankAccountNo],
    ['收款银行', settled.openBankName],
    ['金额', `人民币 ${settled.settleMoney.toFixed(2)} 元`],
    ['附言', `结算单 ${settled.settleOrderNo}`],
  ].map(([label = '', value = ''], place) => {
    const y = 120 + place * 44
    // A long name is drawn narrower.
    const width = /^[^\d]{23}/.test(value) ? ' textLength="458" lengthAdjust="spacingAndGlyphs"' : ''
    return `<text x="32" y="${y}" fill="#666b73">${label}</text><text x="150" y="${y}"${width}>${escaped(value)}</text>`
  })
  const slip = `<svg xmlns="http://www.w3.org/2000/svg" width="640" height="520" font-family="sans-serif" font-size="20">
    <rect width="640" height="520" fill="#fff"/><path d="M32 76h576" stroke="#c9a227" stroke-width="2"/>
    <text x="320" y="52" font-size="26" text-anchor="middle">${companyBank.bankName} 电子回单</text>${rows.join('')}</svg>`
  return keepContent(Buffer.from(slip), 'svg')
}
