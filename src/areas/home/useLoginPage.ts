import { reactive, useTemplateRef } from 'vue'
import { usePage } from '@/components/page/usePage'
import { $login, type LoginPage } from '@/shell/login'

/** The fields of a sign-in page, on which `$login` works while the page is shown. Its `LoginForm` has the ref `form`. */
export function useLoginPage(fields: Partial<LoginPage> = {}) {
  const form = useTemplateRef<Pick<LoginPage, 'runCode'>>('form')
  const page = reactive<LoginPage>({
    phoneData: '',
    verCode: '',
    isRotate: false,
    runCode: (seconds) => form.value?.runCode(seconds),
    ...fields,
  })
  usePage().onShow(() => $login.sendThis(page))
  return page
}
