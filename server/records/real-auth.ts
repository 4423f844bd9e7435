import type { IdCardOcrResult, UserRealAuth } from '@contract/personal'
import type { UploadedFile } from '../call'
import { collection } from '../database'

interface RealAuth extends UserRealAuth {
  userAccountNo: string
}

export const realAuths = collection<RealAuth>('realAuth', 'userAccountNo')

/**
 * Stands in for a text recognition service. It goes by the names of the photos: of "王芳 11010519491231002X.jpg" it
 * reads name and number, and in "fail.jpg" it finds no ID card.
 */
export function readIdCard(photos: readonly UploadedFile[]): IdCardOcrResult {
  const nameOf = (field: string) => photos.find((photo) => photo.field === field)?.name ?? 'fail'
  const [front, back] = [nameOf('frontFile'), nameOf('backFile')]
  return {
    frontIdCardResult: front.includes('fail') ? 0 : 1,
    backIdCardResult: back.includes('fail') ? 0 : 1,
    truename: /[\u4e00-\u9fa5·]{2,}/.exec(front)?.[0] ?? '',
    idCardNo: /\d{17}[\dX]/i.exec(front)?.[0] ?? '',
  }
}
