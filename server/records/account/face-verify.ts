import type { UserRealAuth } from '@contract/personal'
import { collection } from '../../database'
import { secret } from '../../random'
import { refuse } from '../../refuse'

/** A face verification that is to prove one name and ID number. A person has one at a time. */
interface FaceVerify extends UserRealAuth {
  userAccountNo: string
  certifyId: string
  passed: boolean
}

const faceVerifies = collection<FaceVerify>('faceVerify', 'userAccountNo')

export function issueCertifyId(userAccountNo: string, { truename, idCardNo }: UserRealAuth) {
  const certifyId = secret()
  faceVerifies.add({ userAccountNo, certifyId, truename, idCardNo, passed: false })
  return certifyId
}

export function reportFaceVerify(userAccountNo: string, certifyId: string, passed: boolean) {
  if (!certifyId || faceVerifies.get(userAccountNo)?.certifyId !== certifyId)
    throw refuse('人脸识别已失效，请重新识别')
  faceVerifies.change(userAccountNo, { passed })
}

/** Uses up the id of a verification, which must have been passed for exactly this name and number. */
export function useCertifyId(userAccountNo: string, certifyId: string, { truename, idCardNo }: UserRealAuth) {
  const verify = faceVerifies.get(userAccountNo)
  const proves =
    verify?.passed &&
    verify.certifyId === certifyId &&
    verify.truename === truename &&
    verify.idCardNo === idCardNo
  if (!proves) throw refuse('请先完成人脸识别')
  faceVerifies.remove(userAccountNo)
}
