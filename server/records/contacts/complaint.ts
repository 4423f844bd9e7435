import type { Ask } from '@contract/index'
import type { UploadedFile } from '../../call'
import { now } from '../../clock'
import { collection } from '../../database'
import { keep } from '../../files'
import { newNo } from '../../random'
import { refuse } from '../../refuse'
import { checkedText } from '../../texts'
import type { Identity } from '../identity/identity'

type Given = Ask<'complaint/saveComplaint'>

/** What a person told the platform: a complaint about somebody, or an opinion. */
interface Complaint extends Omit<Given, 'myIdentyType'> {
  complaintId: string
  identyCode: string
  pictures: string[]
  time: number
}

const complaints = collection<Complaint>('complaint', 'complaintId')

export const complaintReasons = [
  '发布不适当内容对我造成骚扰',
  '存在欺诈骗钱行为',
  '此账号可能被盗用了',
  '存在侵权行为',
  '发布仿冒品信息',
  '其他违规行为',
].map((value, index) => ({ index: index + 1, value }))

const mostPictures = 5

export function addComplaint(
  { identyCode }: Identity,
  { myIdentyType: _, ...given }: Given,
  files: readonly UploadedFile[],
) {
  const proofs = files.filter(({ type }) => /^(jpg|png|gif|webp)$/.test(type))
  if (proofs.length < files.length || files.length > mostPictures) throw refuse('请上传最多5张图片')
  if (given.complaintType === 1) {
    if (!given.notes.trim()) throw refuse('请填写意见和建议')
  } else {
    if (!complaintReasons.some(({ index }) => index === given.complaintReason)) throw refuse('请选择投诉理由')
    if (!proofs.length) throw refuse('请上传证明图片')
    if (!given.targetIdentyCode) throw refuse('请选择投诉对象')
  }
  complaints.add({
    complaintId: newNo(),
    identyCode,
    ...given,
    notes: checkedText(given.notes, '内容', 500),
    pictures: proofs.map(keep),
    time: now(),
  })
}
