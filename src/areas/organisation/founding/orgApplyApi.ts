import type { OrgApplyDetail } from '@contract/organisation'
import { pick } from '@rules/pick'
import { $validate } from '@rules/validate'
import type { CascadeNode } from '@/components/address/CascadePicker.vue'
import { change, read, replyTo, type UploadFile } from '@/shell/http'

/** What both forms send; the names of what was chosen stay here. */
const common = (apply: OrgApplyDetail) => ({
  ...pick(apply, 'orgApplyNo', 'orgTypeId', 'orgName', 'orgLicenseCode', 'orgShortName', 'professionId'),
  ...pick(apply, 'orgAreaId', 'orgAddress', 'personnelNum', 'legalPersonName', 'legalPersonCardNo'),
  ...pick(apply, 'openBankName', 'subbranchName', 'bankAccountName', 'bankAccountNo'),
})

/** Applications to have an organisation certified. */
export const orgApplyApi = {
  getOrgApplyDetail: (orgApplyNo: string) => read('org-apply/getOrgApplyDetail', { orgApplyNo }),
  getLegalPersonRealAuth: () => read('org-apply/getLegalPersonRealAuth', {}),
  orgLicenseOcr: (uri: string) =>
    replyTo('org-apply/orgLicenseOcr', {}, { files: [{ name: 'licenseImg', uri }] }),
  getOrgApplyFaceVerifyId: (metaInfo: string) => change('org-apply/getOrgApplyFaceVerifyId', { metaInfo }),
  cancleOrgApply: (orgApplyNo: string) => change('org-apply/cancleOrgApply', { orgApplyNo }),

  async getProfessionList(): Promise<CascadeNode[]> {
    const professions = await read('profession/getProfessionList', {})
    return professions.map(({ professionId, professionName, child }) => ({
      value: professionId,
      label: professionName,
      children: child?.map((branch) => ({ value: branch.professionId, label: branch.professionName })),
    }))
  },
  getMarketList: (professionId: string, areaId: string) =>
    read('market/getMarketList', { professionId, areaId }),

  applyOrgAuth(apply: OrgApplyDetail, certifyId: string, files: UploadFile[]) {
    const { settleBankInfoType, marketId } = apply
    const marketName = $validate.isEmpty(apply.marketName) ? '' : apply.marketName
    return change(
      'org-apply/applyOrgAuth',
      { ...common(apply), settleBankInfoType, marketId, marketName, certifyId },
      { files },
    )
  },
  /** Without market and face verification, but with photos of the legal person's ID card. */
  applyOrgAuthByCard: (apply: OrgApplyDetail, files: UploadFile[]) =>
    change('org-apply/applyOrgAuth', common(apply), { files }),
}
