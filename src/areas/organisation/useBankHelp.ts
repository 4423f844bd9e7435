import { usePage } from '@/components/page/usePage'
import { assetUrl } from '@/platform/assets'

/** Gives the way to the page that tells how to get an account at the partner bank. */
export function useBankHelp() {
  const { explorerTo } = usePage()
  const url = new URL(assetUrl('/vemoHelp/help-bank-account.html'), location.href).href
  return () => explorerTo({ url, showStatusBar: true })
}
