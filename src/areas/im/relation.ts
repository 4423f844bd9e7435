import type { BizRelation } from '@contract/im'
import { toast } from '@/platform/toast'
import { $bizInfo } from './bizInfo'

/** Why an identity may not write to another; nothing when it may. */
function refusal({ canChat, standIn, contact, hasRefuseChat, ...sides }: Partial<BizRelation>) {
  const { myIdentityInfo, targetIdentityInfo } = sides
  if (!canChat && standIn !== undefined)
    return standIn ? `对方已停职或离开,请联系${standIn}` : '对方已停职或离开,发送失败'
  if (!canChat) return contact ? `您未与对方添加关系,请联系该企业的${contact}` : '您未与对方添加关系,发送失败'
  if (!hasRefuseChat) return
  if (myIdentityInfo?.refuseChatState === 1) return '您将对方加入了黑名单,发送失败'
  return targetIdentityInfo?.refuseChatState === 1 ? '对方拒收您的消息,发送失败' : '发送失败'
}

/** Tells the person why the server does not let them write to someone, if it does not. */
export async function tellRefusal(own: string, peer: string) {
  const [relation] = await $bizInfo.syncBizRelation(own, [peer], true)
  const reason = relation && refusal(relation)
  if (reason) toast(reason)
  return !!reason
}

/** Whether two may chat; a refusal is shown. What the phone knows may be old, so the server has the last word on it. */
export const checkBizRelation = async (own: string, peer: string) =>
  !refusal(await $bizInfo.getBizRelation(own, peer)) || !(await tellRefusal(own, peer))
