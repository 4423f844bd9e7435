import type { OrgBank } from '@contract/organisation'
import { collection } from '../../database'
import { newNo } from '../../random'
import { refuse } from '../../refuse'
import { requiredText } from '../../texts'
import { businessAuths } from './business-auth'
import { organisations, tellOrganisation } from './organisation'

interface StoredOrgBank extends Omit<OrgBank, 'orgBankAccountInfo'> {
  orgCode: string
}

type Account = Pick<OrgBank, 'bankAccountName' | 'openBankName' | 'bankAccountNo' | 'subbranchName'>

/** The bank through which income is settled. */
const partnerBank = '兴业银行'

const orgBanks = collection<StoredOrgBank>('orgBank', 'orgBankId')

const labels: Record<number, [name: string, field: keyof Account][]> = {
  1: [
    ['开户银行', 'openBankName'],
    ['开户支行', 'subbranchName'],
    ['开户名称', 'bankAccountName'],
    ['银行帐号', 'bankAccountNo'],
  ],
  2: [
    ['支付宝帐号', 'bankAccountNo'],
    ['支付宝姓名', 'bankAccountName'],
  ],
  3: [['微信号', 'bankAccountNo']],
}

const asShown = ({ orgCode, ...bank }: Readonly<StoredOrgBank>): OrgBank => ({
  ...bank,
  orgBankAccountInfo: labels[bank.bankCardType]!.map(([name, field]) => `${name}：${bank[field]}`).join('\n'),
})

export const banksOf = (orgCode: string) => orgBanks.filter({ orgCode }).map(asShown)

/** The account to which the organisation's income is settled. */
export const settleBankOf = (orgCode: string) => banksOf(orgCode).find((bank) => bank.bankBizType === 1)

/** The account to which buyers transfer money, as a text; empty where there is none. */
export const receivingAccountOf = (orgCode: string) => {
  const banks = banksOf(orgCode)
  const chosen = banks.find(({ defaultReceive }) => defaultReceive === 1) ?? settleBankOf(orgCode) ?? banks[0]
  return chosen?.orgBankAccountInfo ?? ''
}

export function addBank(orgCode: string, account: Account & Partial<StoredOrgBank>) {
  const { openBankName, subbranchName, bankAccountName, bankAccountNo } = account
  const { bankCardType = 1, bankBizType = openBankName.includes(partnerBank) ? 1 : 2 } = account
  return orgBanks.add({
    orgBankId: newNo(),
    orgCode,
    bankBizType,
    bankCardType,
    bankCardImage: '',
    defaultReceive: 0,
    openBankName,
    subbranchName,
    bankAccountName,
    bankAccountNo,
  })
}

/** Refuses an account that is not told in full, or belongs neither to the organisation nor to its legal person. */
export function checkAccount(
  { openBankName, subbranchName, bankAccountName, bankAccountNo }: Account,
  holders: string[],
) {
  requiredText(openBankName, '开户银行', 50)
  requiredText(subbranchName, '开户支行', 50)
  const holder = bankAccountName.trim()
  if (!holder || !holders.includes(holder)) throw refuse('开户名称须与营业执照上的名称或法人姓名一致')
  if (!/^\d[\d ]{7,29}$/.test(bankAccountNo.trim())) throw refuse('银行卡帐号不正确')
}

/** Refuses an account to which income cannot be settled. */
export function checkSettles({ openBankName }: Pick<Account, 'openBankName'>) {
  if (!openBankName.includes(partnerBank)) throw refuse(`现只支持${partnerBank}卡做为结算银行卡`)
}

export function bindSettleBank(orgCode: string, account: Account) {
  const bound = settleBankOf(orgCode)
  if (bound) throw refuse('已绑定结算银行卡，如需修改请联系客服')
  checkSettles(account)
  const { legalPersonName } = businessAuths.get(orgCode) ?? {}
  checkAccount(account, [organisations.get(orgCode)!.orgName, legalPersonName ?? ''])
  addBank(orgCode, account)
  // Its menus no longer ask for an account.
  tellOrganisation(orgCode)
}
