import type { EmployeeAuthInfo } from '@contract/members'
import type { IdCardOcrResult, UserRealAuth } from '@contract/personal'
import type { UploadedFile } from '../../call'
import { collection } from '../../database'
import { refuse } from '../../refuse'

interface RealAuth extends UserRealAuth {
  userAccountNo: string
}

export const realAuths = collection<RealAuth>('realAuth', 'userAccountNo')

/** Whether somebody has passed as this person before. Refuses who has passed as another one. */
export function hasPassedAs(userAccountNo: string, { truename, idCardNo }: UserRealAuth) {
  const passed = realAuths.get(userAccountNo)
  if (passed && (passed.truename !== truename || passed.idCardNo !== idCardNo))
    throw refuse('您已通过实名认证')
  return !!passed
}

/** Who a person is by their ID card, whose number tells the date of birth and the sex. */
export function authInfoOf(userAccountNo: string): EmployeeAuthInfo {
  const { truename = '', idCardNo = '' } = realAuths.get(userAccountNo) ?? {}
  const [, year, month, day, order] = /^\d{6}(\d{4})(\d\d)(\d\d)\d\d(\d)/.exec(idCardNo) ?? []
  return {
    truename,
    idCardNo,
    nation: '',
    sex: order ? (Number(order) % 2 ? 1 : 2) : 0,
    birth: year ? [year, month, day].join('-') : '',
  }
}

/**
 * Stands in for a text recognition service. It goes by the names of the photos: of "王芳 11010519491231002X.jpg" it
 * reads name and number, in "fail.jpg" it finds no ID card, and from all others the person types them off.
 */
export function readIdCard(photos: readonly UploadedFile[]): IdCardOcrResult {
  const nameOf = (field: string) => photos.find((photo) => photo.field === field)?.name ?? 'fail'
  const result = (field: string) => (nameOf(field).startsWith('fail') ? 0 : 1)
  const [, truename = '', idCardNo = ''] =
    /^([\u4e00-\u9fa5·]+) (\d{17}[\dX])\./i.exec(nameOf('frontFile')) ?? []
  return { frontIdCardResult: result('frontFile'), backIdCardResult: result('backFile'), truename, idCardNo }
}
