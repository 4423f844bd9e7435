import { reactive, useTemplateRef } from 'vue'
import { usePage } from '@/components/page/usePage'
import { $login, type LoginPage } from '@/shell/login'

/** The fields of a sign-in page, on which `$login` works while the page is shown. Its code field has the ref `codeInput`. */
export function useLoginPage(fields: Partial<LoginPage> = {}) {
  const codeInput = useTemplateRef<Pick<LoginPage, 'runCode'>>('codeInput')
  const page = reactive<LoginPage>({
    phoneData: '',
    verCode: '',
    isRotate: false,
    runCode: (seconds) => codeInput.value?.runCode(seconds),
    ...fields,
  })
  usePage().onShow(() => $login.sendThis(page))
  return page
}
