import { usePage } from '@/components/page/usePage'
import { appConfig } from '@/shell/appConfig'

/** Gives the way to the page that tells how to get an account at the partner bank. */
export function useBankHelp() {
  const { explorerTo } = usePage()
  const url = `${appConfig.webSite}/vemoHelp/help-bank-account.html`
  return () => explorerTo({ url, showStatusBar: true })
}
