import type { AftersalesService } from '@contract/goods'
import { idsIn } from '@rules/lists'
import { pick } from '@rules/pick'
import { collection } from '../../../database'
import { newNo } from '../../../random'
import { refuse } from '../../../refuse'

/** What a shop promises to buyers. */
interface ShopService extends AftersalesService {
  orgCode: string
}

const shopServices = collection<ShopService>('shopService', 'shopServiceId')

const usual = {
  七天无理由退货: '签收后七天内，商品完好可以退货，运费由买家承担。',
  四十八小时发货: '付款后四十八小时内发出，节假日顺延。',
  破损包赔: '运输途中破损，签收当天拍照联系客服，补发或退款。',
  正品保证: '店铺所售商品均为正品，假一赔四。',
}

/** Those with which every shop begins. */
export function seedServices(orgCode: string) {
  for (const [serviceName, serviceDesc] of Object.entries(usual))
    shopServices.add({ shopServiceId: newNo(), orgCode, serviceName, serviceDesc })
}

const shown = (service: Readonly<ShopService>): AftersalesService =>
  pick(service, 'shopServiceId', 'serviceName', 'serviceDesc')

export const servicesOf = (orgCode: string) => shopServices.filter({ orgCode }).map(shown)

/** Those with these ids; one that is gone is missing. */
export const servicesWith = (ids: readonly string[]) =>
  ids.flatMap((id) => shopServices.get(id) ?? []).map(shown)

/** The ids in a text; refuses those of other shops. */
export function checkedServices(orgCode: string, text: string) {
  const ids = idsIn(text)
  if (ids.some((id) => shopServices.get(id)?.orgCode !== orgCode)) throw refuse('服务不存在')
  return ids
}
