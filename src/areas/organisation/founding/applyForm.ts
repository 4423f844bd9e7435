import type { OrgApplyDetail } from '@contract/organisation'
import { ref } from 'vue'
import { usePage } from '@/components/page/usePage'
import { toast } from '@/platform/toast'
import { $account } from '@/shell/account'
import { CallFailure } from '@/shell/post'
import { orgApplyApi } from './orgApplyApi'

type Check = [passed: unknown, fault: string]

interface Wording {
  /** What the organisation is called here. */
  word: string
  area: string
  /** What stands in the slots of `OrgFields`. */
  photo?: Check[]
  market?: Check[]
}

/** What must be filled in of `OrgFields`, in its order. */
export const orgChecks = (
  form: OrgApplyDetail,
  { word, area, photo = [], market = [] }: Wording,
): Check[] => [
  [form.orgTypeId, `请选择${word}类型`],
  ...photo,
  [form.licenseUrl, '请上传营业执照图片'],
  [form.orgName, `请填写${word}名称`],
  [form.orgLicenseCode, '请填写营业执照编号'],
  [form.orgShortName, `请填写${word}简称`],
  [form.professionName, '请选择行业类型'],
  [form.personnelName, '请选择人员规模'],
  [form.areaName, `请选择${area}`],
  ...market,
  [form.orgAddress, `请填写${word}所在详细地址`],
]

export const bankChecks = (form: OrgApplyDetail, accountNo: string): Check[] => [
  [form.openBankName, '请填写开户银行'],
  [form.subbranchName, '请填写开户支行'],
  [form.bankAccountName, '请填写开户名称'],
  [form.bankAccountNo, `请填写${accountNo}`],
]

/** Asks whether to withdraw an application, and does it; `leave` leaves the page about it. */
export function useWithdrawal(orgApplyNo: string, leave: () => unknown) {
  const { showModal } = usePage()
  return () =>
    showModal({
      title: '是否确认取消',
      content: '取消后不可恢复,可以再次提交申请!',
      showCancelButton: true,
      backLeaves: true,
      async confirm(close) {
        try {
          await orgApplyApi.cancleOrgApply(orgApplyNo)
        } catch (error) {
          if (!(error instanceof CallFailure)) throw error
          return toast(error.code === undefined ? '错误' : `失败:${error.msg}`)
        }
        toast('取消成功')
        $account.getMyOrgApplyList()
        close()
        await leave()
      },
    })
}

/** Sends an application, and holds why the last try failed. `noAnswer` is said where no answer came. */
export function useApplySending(noAnswer: string) {
  const errorTip = ref('')
  /** Ends with the answer, or with nothing once `tell` knows of the failure. */
  async function sendApply<Answer>(sending: Promise<Answer>, tell?: (failure: CallFailure) => unknown) {
    errorTip.value = ''
    try {
      const answer = await sending
      $account.getMyOrgApplyList()
      return answer
    } catch (error) {
      if (!(error instanceof CallFailure)) throw error
      errorTip.value = error.code === undefined ? noAnswer : error.msg
      tell?.(error)
    }
  }
  return { errorTip, sendApply }
}
