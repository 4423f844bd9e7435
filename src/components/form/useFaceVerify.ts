import { withQuery } from '@rules/addresses'
import { ref } from 'vue'
import { usePage } from '@/components/page/usePage'
import { topPage } from '@/platform/pages/stack'
import { getSystemInfo } from '@/platform/system'

/** How a face verification ended; an `errCode` of 0 says that it was passed. */
export interface FaceVerifyResult {
  errCode: number
  cause?: { message?: string }
}

/** What the person reads about a failure. */
export function verifyFailure({ errCode, cause }: FaceVerifyResult) {
  const message = cause?.message ?? ''
  const texts: Record<number, [title: string, content: string]> = {
    10001: ['验证失败', '认证ID为空'],
    10010: ['刷脸异常', message || `错误代码: ${errCode}`],
    10011: ['验证中断', message || `错误代码: ${errCode}`],
    10012: ['验证失败', '网络异常'],
    10013: [`人脸识别失败:${errCode}`, `请确认是否是本人进行人脸识别，${message}`],
    10020: ['验证失败', '设备设置时间异常'],
  }
  const [title, content] = texts[errCode] ?? ['', `验证未知错误 (${errCode})`]
  return { title, content }
}

interface FaceVerifyStep {
  /** Asks the server for a `certifyId`. */
  issueId: (metaInfo: string) => Promise<string>
  onSuccess: () => unknown
}

const verifyPage = '/pages/components/face-verify'

/** Has the phone confirm that the person in front of it is the one whom the server expects. */
export function useFaceVerify({ issueId, onSuccess }: FaceVerifyStep) {
  const { expose, showModal, navigateTo } = usePage()
  const metaInfo = JSON.stringify(getSystemInfo())
  /** 1 while the verification runs. */
  const authStep = ref<0 | 1>(0)
  /** The last verification was passed, and `certifyId` proves it. */
  const isCertified = ref(false)
  const certifyId = ref('')

  let end: (result: FaceVerifyResult) => void = () => {}
  expose({ faceVerified: (result: FaceVerifyResult) => end(result) })

  const verify = () =>
    new Promise<FaceVerifyResult>((resolve) => {
      end = resolve
      navigateTo(withQuery(verifyPage, { certifyId: certifyId.value })).then(() => {
        if (topPage()?.path !== verifyPage) resolve({ errCode: 10012 })
      })
    })

  /** Ends when all that follows is done; fails where no id was issued. */
  async function startFaceVerify() {
    certifyId.value = await issueId(metaInfo)
    authStep.value = 1
    const result = await verify()
    authStep.value = 0
    isCertified.value = result.errCode === 0
    if (isCertified.value) await onSuccess()
    else showModal({ ...verifyFailure(result), confirmText: '知道了' })
  }

  return { authStep, isCertified, certifyId, startFaceVerify }
}
