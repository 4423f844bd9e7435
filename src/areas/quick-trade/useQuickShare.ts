import type { QuickOrderGoods } from '@contract/quick-trade/order'
import { withQuery } from '@rules/addresses'
import { preselectionPage } from '@rules/pages'
import { useSend } from '@/components/form/useSend'
import { read } from '@/shell/http'
import { share } from '@/shell/share'

const titleOf = (lines: readonly QuickOrderGoods[]) =>
  lines.map(({ quickGoodsName, skuName }) => `${quickGoodsName}(${skuName})`).join('')

type Kind = 'quickPreselection' | 'quickOrder'

/** Gives a way to send a card of an offer, or of an order, into a WeChat chat. */
export function useQuickShare() {
  const load = () => read('app/getWXShareParam', { type: 5 })
  // Browsers share only right after a tap, so this is there before it; what did not come is asked for again.
  let known = load()
  known.catch(() => {})
  const { send } = useSend(async (kind: Kind, code: string, lines: readonly QuickOrderGoods[]) => {
    const param = await known.catch(() => (known = load()))
    const { originalId, devVerion, webUrl, [`${kind}ImageUrl` as const]: image } = param
    const path = withQuery(param[`${kind}Path`], { [`${kind}Code`]: code })
    // Whoever has no mini program opens an offer here; orders are among their own.
    const page = kind === 'quickPreselection' ? preselectionPage(code, false, '') : ''
    share.wxShareMiniToChat(titleOf(lines), image, originalId, path, devVerion, new URL(page, webUrl).href)
  })
  return send
}
