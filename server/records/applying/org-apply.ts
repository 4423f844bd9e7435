import type { OrgApply, OrgApplyDetail, OrgApplyForm } from '@contract/organisation'
import { withQuery } from '@rules/addresses'
import {
  blankApply,
  mostOrganisations,
  noMoreOrganisations,
  orgTypes,
  personnelSizes,
} from '@rules/organisation'
import type { UploadedFile } from '../../call'
import { now, timeText } from '../../clock'
import { collection, eachAlone, schema } from '../../database'
import { copy, discard, keepPicture } from '../../files'
import { newNo } from '../../random'
import { command } from '../../reach'
import { refuse } from '../../refuse'
import { settings } from '../../settings'
import { lengthOf } from '../../texts'
import { accounts } from '../account/account'
import { realAuths } from '../account/real-auth'
import { pushTo } from '../account/session'
import { findMarket, professionNames } from '../common/profession'
import { regionNames } from '../common/region'
import { personal } from '../identity/identity'
import { notify } from '../identity/notice'
import { businessAuths } from '../organisation/business-auth'
import { addEmployee, employeesOf } from '../organisation/employee'
import { addBank, checkAccount, checkSettles } from '../organisation/org-bank'
import { addOrganisation, business } from '../organisation/organisation'
import { hasEnough } from './membership'

/** An application to have an organisation certified, with the person who made it. */
interface StoredOrgApply extends OrgApplyDetail {
  userAccountNo: string
  /** The face verification that it was made with. */
  certifyId: string
  /** When the review office is done with it; null when nobody reviews it. */
  reviewAt: number | null
  /** The review office will return it once. */
  faulty: boolean
}

const blank = {
  ...blankApply,
  orgTypeId: '100',
  orgTypeName: '企业',
  personnelNum: '1',
  personnelName: '1-10人',
  certifyId: '',
  reviewAt: null,
  faulty: false,
} satisfies Partial<StoredOrgApply>

export const orgApplies = collection<StoredOrgApply, typeof blank>('orgApply', 'orgApplyNo', blank)
schema("CREATE INDEX IF NOT EXISTS orgApplyReviewAt ON orgApply (body ->> 'reviewAt')")

const states = { 0: '审核中', [-1]: '已退回', 1: '已通过' } as const
const inState = (state: keyof typeof states) => ({ state, stateDesc: states[state] })

/** The person's phones list their applications anew. */
const tellApplicant = (userAccountNo: string) => command(userAccountNo, 'refreshOrgApply', null)

/** Those that are not accepted yet. */
export const orgAppliesOf = (userAccountNo: string): OrgApply[] =>
  orgApplies
    .filter({ userAccountNo })
    .filter(({ state }) => state !== 1)
    .map(({ orgApplyNo, orgName, state, stateDesc }) => ({ orgApplyNo, orgName, state, stateDesc }))

/** One of the person's own applications. */
export function orgApplyOf(userAccountNo: string, orgApplyNo: string) {
  const apply = orgApplies.get(orgApplyNo)
  if (apply?.userAccountNo !== userAccountNo) throw refuse('认证申请不存在')
  return apply
}

export function legalPersonOf(userAccountNo: string) {
  const { truename, idCardNo } = realAuths.get(userAccountNo) ?? {}
  if (!truename || !idCardNo) throw refuse('请先完成个人实名认证')
  return { truename, idCardNo }
}

/** Refuses who belongs to as many organisations as a person can, with those that are under review. */
export function checkRoom(userAccountNo: string) {
  const places = employeesOf(userAccountNo).length + orgApplies.count({ userAccountNo, state: 0 })
  if (places >= mostOrganisations) throw refuse(noMoreOrganisations)
}

/** What was filled in, with the names of all that was chosen. */
function checkedForm(userAccountNo: string, form: OrgApplyForm) {
  const texts = Object.values(form).filter((value) => typeof value === 'string')
  if (texts.some((text) => lengthOf(text) > 50)) throw refuse('每项内容不能超过50个字')
  const legalPerson = legalPersonOf(userAccountNo)
  const isOther = (given: string, proved: string) => given && given.toUpperCase() !== proved.toUpperCase()
  if (
    isOther(form.legalPersonName, legalPerson.truename) ||
    isOther(form.legalPersonCardNo, legalPerson.idCardNo)
  )
    throw refuse('法人信息与您的实名认证不一致')

  const orgType = orgTypes.find(({ value }) => value === form.orgTypeId)
  const size = personnelSizes.find(({ value }) => value === form.personnelNum)
  const professions = professionNames(form.professionId)
  const regions = regionNames(form.orgAreaId)
  const given = {
    orgName: form.orgName.trim(),
    orgShortName: form.orgShortName.trim(),
    orgLicenseCode: form.orgLicenseCode.trim().toUpperCase(),
    orgAddress: form.orgAddress.trim(),
  }
  const { orgName, orgLicenseCode } = given
  if (!orgType || !size || !professions || regions?.length !== 3 || Object.values(given).includes(''))
    throw refuse('资料填写不完整，请检查')
  if (businessAuths.find({ orgLicenseCode })) throw refuse('该营业执照已认证过企业/组织')
  const { settleBankInfoType = 1 } = form
  // The form with photos of an ID card doesn't send the type: its account may be at any bank.
  if (form.settleBankInfoType === 1) checkSettles(form)
  if (settleBankInfoType === 1) checkAccount(form, [orgName, legalPerson.truename])
  return {
    ...form,
    ...given,
    settleBankInfoType,
    legalPersonName: legalPerson.truename,
    legalPersonCardNo: legalPerson.idCardNo,
    orgTypeName: orgType.label,
    personnelName: size.label,
    professionName: professions.join('-'),
    areaName: regions.join('-'),
    orgAreaCityId: `${form.orgAreaId.slice(0, 4)}00`,
    ...(form.marketId && { marketName: findMarket(form.marketId)?.marketName ?? '' }),
  }
}

/** New photos take the place of those that are there. */
function takePhotos(files: readonly UploadedFile[], before: Partial<OrgApplyDetail>) {
  const fields = {
    licenseImg: 'licenseUrl',
    legalPersonFrontImg: 'legalPersonFrontUrl',
    legalPersonBackImg: 'legalPersonBackUrl',
  } as const
  const taken: Partial<OrgApplyDetail> = {}
  for (const [field, url] of Object.entries(fields)) {
    if (files.some((file) => file.field === field)) taken[url] = keepPicture(files, field, before[url])
  }
  return taken
}

/** Hands a new application to the review office. */
export function apply(
  userAccountNo: string,
  form: OrgApplyForm,
  certifyId: string,
  files: readonly UploadedFile[],
) {
  checkRoom(userAccountNo)
  const photos = takePhotos(files, {})
  if (!photos.licenseUrl) throw refuse('请上传营业执照图片')
  const made = orgApplies.add({
    ...checkedForm(userAccountNo, form),
    ...photos,
    ...inState(0),
    orgApplyNo: newNo(),
    userAccountNo,
    certifyId,
    reviewAt: now() + settings.reviewSeconds,
    faulty: files.some(({ field, name }) => field === 'licenseImg' && name.includes('return')),
  })
  tellApplicant(userAccountNo)
  return made
}

/** An application of the sample data, which nobody reviews. */
export function addSampleApply(
  userAccountNo: string,
  fields: Pick<OrgApplyDetail, 'orgName' | 'refuseReason'> & Partial<OrgApplyDetail>,
) {
  const { truename, idCardNo } = legalPersonOf(userAccountNo)
  return orgApplies.add({
    licenseUrl: '/static/sample/business-licence.svg',
    orgAreaCityId: '330100',
    ...inState(fields.refuseReason ? -1 : 0),
    orgApplyNo: newNo(),
    userAccountNo,
    legalPersonName: truename,
    legalPersonCardNo: idCardNo,
    ...fields,
  })
}

/** Sends an application once more, with what was changed. */
export function applyAgain(
  userAccountNo: string,
  orgApplyNo: string,
  form: OrgApplyForm,
  files: readonly UploadedFile[],
) {
  const before = orgApplyOf(userAccountNo, orgApplyNo)
  if (before.state === 1) throw refuse('该申请已通过审核')
  if (hasEnough(userAccountNo)) throw refuse(noMoreOrganisations)
  const changed = orgApplies.change(orgApplyNo, {
    ...checkedForm(userAccountNo, form),
    ...takePhotos(files, before),
    ...inState(0),
    refuseReason: '',
    reviewAt: now() + settings.reviewSeconds,
  })
  tellApplicant(userAccountNo)
  return changed
}

export function cancelApply(userAccountNo: string, orgApplyNo: string) {
  const { state, licenseUrl, legalPersonFrontUrl, legalPersonBackUrl } = orgApplyOf(userAccountNo, orgApplyNo)
  if (state === 1) throw refuse('该申请已通过审核，不能取消')
  for (const photo of [licenseUrl, legalPersonFrontUrl, legalPersonBackUrl]) discard(photo)
  orgApplies.remove(orgApplyNo)
  tellApplicant(userAccountNo)
}

/** Nobody looks at the photos of an ID card once the application is accepted. */
function dropCardPhotos({ legalPersonFrontUrl, legalPersonBackUrl }: Readonly<StoredOrgApply>) {
  for (const photo of [legalPersonFrontUrl, legalPersonBackUrl]) discard(photo)
  return { legalPersonFrontUrl: '', legalPersonBackUrl: '' }
}

/** Makes the organisation, with the applicant as its main manager; gives its code. */
function accept(apply: Readonly<StoredOrgApply>) {
  const { userAccountNo, orgName, orgLicenseCode, legalPersonName, legalPersonCardNo } = apply
  const { orgCode } = addOrganisation({
    orgCode: newNo(),
    orgName,
    orgShortName: apply.orgShortName,
    orgTypeId: apply.orgTypeId,
    professionId: apply.professionId,
    professionName: apply.professionName,
    personnelValue: apply.personnelName,
    mergerName: apply.areaName,
    orgAddress: apply.orgAddress,
    cityAreaId: apply.orgAreaCityId,
    marketId: apply.marketId,
    marketName: apply.marketName,
    // Buying takes no application.
    openBusinesses: [business.purchase],
  })
  businessAuths.add({
    orgCode,
    orgName,
    orgLicenseCode,
    legalPersonName,
    legalPersonCardNo,
    createTime: timeText(),
  })
  if (apply.settleBankInfoType === 1) addBank(orgCode, apply)
  addEmployee({
    orgCode,
    userAccountNo,
    employeeName: legalPersonName,
    employeeLogo: copy(accounts.get(userAccountNo)!.userLogo),
    jobName: '负责人',
    mainManager: 1,
  })
  return orgCode
}

function faultOf({ userAccountNo, orgLicenseCode, faulty }: Readonly<StoredOrgApply>) {
  if (businessAuths.find({ orgLicenseCode })) return '该营业执照已认证过企业/组织'
  // They may have joined others since.
  if (hasEnough(userAccountNo)) return noMoreOrganisations
  return faulty && '企业/组织简称与营业执照不符，请修改后重新提交'
}

function review(apply: Readonly<StoredOrgApply>) {
  const { orgApplyNo, userAccountNo, orgName } = apply
  const reason = faultOf(apply)
  const result = reason ? { ...inState(-1), refuseReason: reason, faulty: false } : inState(1)
  orgApplies.change(orgApplyNo, { ...result, reviewAt: null, ...(!reason && dropCardPhotos(apply)) })
  const orgCode = reason ? '' : accept(apply)
  if (reason) tellApplicant(userAccountNo)

  const notice = {
    title: reason ? '企业/组织认证被退回' : '企业/组织认证已通过',
    content: reason ? `${orgName}：${reason}` : `${orgName}已通过认证，您是它的主管理员。`,
  }
  const page = reason
    ? withQuery('/pages/open/org/apply/org-apply', { orgApplyNo })
    : withQuery('/pages/mgr/org/org-setting/org-setting', { orgCode })
  notify(personal(accounts.get(userAccountNo)!), { ...notice, page })
  pushTo(userAccountNo, { ...notice, actionEvent: { actionType: 'navigateTo', actionContent: page } })
}

/**
 * Stands in for the review office, which accepts every application; one with "return" in the name of its licence photo
 * is returned first.
 */
export const reviewApplies = () =>
  eachAlone(orgApplies.select("WHERE body ->> 'reviewAt' <= ?", now()), review)
