import type { AsSeen } from '@contract/calls'
import type { CollectCodeApply, CollectCodeForm } from '@contract/organisation'
import { withQuery } from '@rules/addresses'
import { isPhoneNumber } from '@rules/validate'
import { timeText } from '../../clock'
import { collection } from '../../database'
import { newNo } from '../../random'
import { tellChange } from '../../reach'
import { refuse } from '../../refuse'
import { checkSeen, signOf } from '../../seen'
import { checkedText, requiredText } from '../../texts'
import { asEmployee, identityOf, type Identity } from '../identity/identity'
import { notify } from '../identity/notice'
import { nameFor, profileOf } from '../identity/profile'
import { relationChanged } from '../identity/relation-change'
import { employees, isManager, mainManagerOf, managersOf } from '../organisation/employee'
import { organisations } from '../organisation/organisation'

/** An application for a collecting code. Persons and organisations have one each. */
interface CodeApply extends Omit<CollectCodeForm, 'accountType' | 'source'>, Identity {
  openAccountApplyId: string
  bankCode: string
  /** The organisation that has applied, or the person. */
  applicant: string
  applyAccountType: number
  applySource: number
  state: number
  handleNote: string
  createTime: string
  handleTime: string
}

export const codeApplies = collection<CodeApply>('codeApply', 'openAccountApplyId')

const applicantOf = ({ orgCode, identyCode }: Identity) => orgCode || identyCode

/** The application of a person, or of an organisation; only its managers speak for that. */
export function codeApplyOf(identity: Identity) {
  const employee = employees.get(identity.identyCode)
  if (employee && !isManager(employee)) throw refuse('限组织管理员申请')
  return codeApplies.find({ applicant: applicantOf(identity) })
}

/** Shows an application as it is by now to the bank, and to the person or the managers for whom it was made. */
function tellSides({ openAccountApplyId, bankCode, orgCode, applicant }: Readonly<CodeApply>) {
  const managers = (code: string) => managersOf(code).map(({ userAccountNo }) => userAccountNo)
  const applicants = orgCode ? managers(orgCode) : [applicant]
  tellChange('codeApply', openAccountApplyId, [...managers(bankCode), ...applicants])
}

/** Who serves applicants at the bank that hands out collecting codes. */
export function bankManager() {
  const bank = organisations.find({ bank: true })
  const manager = bank && managersOf(bank.orgCode)[0]
  if (!manager) throw refuse('暂时无法申请收款码')
  return manager
}

/** Whether someone has applied at the bank for which the other one works. */
export const appliesAt = ({ identyCode }: Identity, { orgCode: bankCode }: Identity) =>
  bankCode !== '' && codeApplies.find({ identyCode, bankCode }) !== undefined

export function codeApplyShown(apply: Readonly<CodeApply>): CollectCodeApply {
  const { applicant, bankCode, identyType, identyCode, orgCode, ...fields } = apply
  const { orgName = '', orgLogo = '' } = organisations.get(orgCode) ?? {}
  const reader = readerOf(apply)
  const person = profileOf(reader.identyType, reader.identyCode)
  return {
    ...fields,
    ...signOf(apply),
    applyType: identyType,
    orgName,
    orgLogo,
    applyPersonName: nameFor({ orgCode: bankCode }, person),
    applyPersonLogo: person.logo,
    applyPersonImUserId: person.imUserId,
  }
}

function checkedForm({ orgCode }: Identity, form: CollectCodeForm) {
  const applyName = requiredText(form.applyName, '开户人名称', 20)
  const mobilePhone = form.mobilePhone.trim()
  if (!isPhoneNumber(mobilePhone)) throw refuse('联系电话格式错误')
  const address = checkedText(form.address, '联系地址', 50)
  const company = organisations.get(orgCode)?.orgTypeId === '100'
  if (form.accountType !== 2 && (company || form.accountType !== 1)) throw refuse('请选择账户类型')
  return {
    applyName,
    mobilePhone,
    address,
    applyAccountType: form.accountType,
    applySource: form.source,
  }
}

/** Applies at the bank, or changes the own application that it has not accepted. */
export function applyForCode(
  identity: Identity,
  form: CollectCodeForm & AsSeen,
  openAccountApplyId?: string,
) {
  const before = codeApplyOf(identity)
  if (before?.state === 1) throw refuse('您的收款码申请已通过，无需再次申请')
  const given = checkedForm(identity, form)
  if (before?.openAccountApplyId !== openAccountApplyId)
    throw refuse(before ? '您已申请过收款码，请在“查看申请”中重新申请' : '申请不存在')
  if (before) checkSeen(before, form)
  const manager = bankManager()
  if (manager.orgCode === identity.orgCode) throw refuse('不能向本组织申请收款码')
  const apply = codeApplies.add({
    ...given,
    ...identity,
    openAccountApplyId: before?.openAccountApplyId ?? newNo(),
    bankCode: manager.orgCode,
    applicant: applicantOf(identity),
    state: 0,
    handleNote: '',
    createTime: timeText(),
    handleTime: '',
  })
  tellSides(apply)
  relationChanged(identity, asEmployee(manager))
  notify(asEmployee(manager), {
    title: '新的开户申请',
    content: `${form.applyName}申请开通收款码，请及时处理。`,
    page: withQuery('/pages/mgr/org/collecting-code/handle/apply-detail', {
      orgCode: manager.orgCode,
      applyId: apply.openAccountApplyId,
    }),
  })
}

/** An application at the bank; refuses every other organisation. */
export function codeApplyAt(bankCode: string, openAccountApplyId: string) {
  const apply = codeApplies.get(openAccountApplyId)
  if (apply?.bankCode !== bankCode) throw refuse('申请不存在')
  return apply
}

/** Who hears from the bank: the applicant or, where that one no longer manages the organisation, its main manager. */
function readerOf({ identyType, identyCode, orgCode }: Readonly<CodeApply>) {
  const employee = employees.get(identyCode)
  const speaks = !employee || (employee.state === 1 && isManager(employee))
  return speaks ? identityOf(identyType, identyCode) : asEmployee(mainManagerOf(orgCode))
}

export function handleCodeApply(
  bankCode: string,
  { applyId: id, ...seen }: { applyId: string } & AsSeen,
  state: 1 | 2,
  note = '',
) {
  const apply = codeApplyAt(bankCode, id)
  if (apply.state !== 0) throw refuse('该申请已被处理')
  checkSeen(apply, seen)
  const handleNote = checkedText(note, '拒绝理由', 150)
  tellSides(codeApplies.change(id, { state, handleNote, handleTime: timeText() }))
  const reader = readerOf(apply)
  notify(reader, {
    title: state === 1 ? '收款码申请已通过' : '收款码申请被拒绝',
    content: state === 1 ? '银行工作人员会与您联系。' : handleNote || '您可以修改资料后重新申请。',
    page: withQuery('/pages/mgr/org/collecting-code/apply/my-apply-detail', { orgCode: reader.orgCode }),
  })
}
