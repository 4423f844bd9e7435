import type { WxShareParam } from '@contract/quick-trade/offer'
import type { QuickOrderGoods } from '@contract/quick-trade/order'
import { withQuery } from '@rules/addresses'
import { preselectionPage } from '@rules/pages'
import { shallowRef } from 'vue'
import { read } from '@/shell/http'
import { share } from '@/shell/share'

const titleOf = (lines: readonly QuickOrderGoods[]) =>
  lines.map(({ quickGoodsName, skuName }) => `${quickGoodsName}(${skuName})`).join('')

/** Gives a way to send a card of an offer, or of an order, into a WeChat chat. */
export function useQuickShare() {
  const known = shallowRef<WxShareParam>()
  read('app/getWXShareParam', { type: 5 }).then(
    (param) => (known.value = param),
    () => {},
  )
  return (kind: 'quickPreselection' | 'quickOrder', code: string, lines: readonly QuickOrderGoods[]) => {
    if (!known.value) return
    const { originalId, devVerion, webUrl, [`${kind}ImageUrl` as const]: image } = known.value
    const path = withQuery(known.value[`${kind}Path`], { [`${kind}Code`]: code })
    // Whoever has no mini program opens an offer here; orders are among their own.
    const page = kind === 'quickPreselection' ? preselectionPage(code, false, '') : ''
    share.wxShareMiniToChat(titleOf(lines), image, originalId, path, devVerion, new URL(page, webUrl).href)
  }
}
