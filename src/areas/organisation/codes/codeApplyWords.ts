import type { CollectCodeApply } from '@contract/organisation'

/** How applications for collecting codes are put into words. */
export const codeApplyWords = {
  states: ['待处理', '已处理', '已拒绝'],
  kind: ({ applyAccountType }: CollectCodeApply) => ['', '个人账户', '企业账户'][applyAccountType] ?? '',
  source: ({ applySource }: CollectCodeApply) => (applySource === 1 ? '绑定结算账户' : '企业主页业务'),
}
