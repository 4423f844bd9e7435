import type { FreightTemplate } from '@contract/goods'
import { collection } from '../../../database'
import { newNo } from '../../../random'
import { refuse } from '../../../refuse'
import { regionNames } from '../../common/region'

/** How a shop sends goods, and for how much. */
interface Freight {
  postageTemplateId: string
  orgCode: string
  templateName: string
  /** What an order costs to send; 0 is free. */
  price: number
  /** From so much on it is free; 0 never. */
  freeFrom: number
  /** The goods leave within so many hours. */
  sendHours: number
  /** Where they leave, a city or district. */
  sendAreaId: string
}

const freights = collection<Freight>('freight', 'postageTemplateId')

const usual = [
  { templateName: '普通快递', price: 8, freeFrom: 99, sendHours: 48 },
  { templateName: '全国包邮', price: 0, freeFrom: 0, sendHours: 24 },
  { templateName: '大件物流', price: 35, freeFrom: 0, sendHours: 72 },
]

/** Those with which every shop begins; the first one counts where goods name none. */
export function seedFreights(orgCode: string, sendAreaId: string) {
  for (const template of usual) freights.add({ ...template, postageTemplateId: newNo(), orgCode, sendAreaId })
}

function shown({ price, freeFrom, sendHours, sendAreaId, ...freight }: Readonly<Freight>) {
  const names = regionNames(sendAreaId) ?? []
  const postageFreeDesc = freeFrom ? `满${freeFrom}元包邮` : ''
  const postagePriceDesc = price ? `每单${price}元` : ''
  return {
    postageTemplateId: freight.postageTemplateId,
    templateName: freight.templateName,
    postageType: price ? 1 : 2,
    postageTypeStr: price ? '买家承担运费' : '卖家承担运费',
    postagePriceDesc,
    postageFree: freeFrom ? 1 : 0,
    postageFreeDesc,
    postageDesc: price ? `运费${price}元` : '包邮',
    sendAreaStr: '全国',
    sendHoursStr: `${sendHours}小时内发货`,
    sendAreaName: names.join('-'),
    sendAreaCityName: names[1] ?? names[0] ?? '',
  } satisfies FreightTemplate
}

export const freightsOf = (orgCode: string): FreightTemplate[] => freights.filter({ orgCode }).map(shown)

/** One of the organisation's; refuses every other. */
export function checkedFreight(orgCode: string, postageTemplateId: string) {
  if (freights.get(postageTemplateId)?.orgCode !== orgCode) throw refuse('请选择运费模板')
  return postageTemplateId
}

interface Sent {
  orgCode: string
  postageTemplateId: string
}
const freightFor = ({ orgCode, postageTemplateId }: Readonly<Sent>) =>
  freights.get(postageTemplateId) ?? freights.find({ orgCode })

export function freightOf(goods: Readonly<Sent>): FreightTemplate | null {
  const freight = freightFor(goods)
  return freight ? shown(freight) : null
}

/** What it costs to send these goods together, by what they cost: as much as the dearest of them. */
export const postageOf = (goods: readonly Readonly<Sent>[]) => (goodsMoney: number) =>
  Math.max(
    0,
    ...goods.map((one) => {
      const { price = 0, freeFrom = 0 } = freightFor(one) ?? {}
      return freeFrom && goodsMoney >= freeFrom ? 0 : price
    }),
  )
