import type { LogisticsBill, LogisticsCompany, ShippingForm } from '@contract/mall'
import type { UploadedFile } from '../../../call'
import { timeText } from '../../../clock'
import { keepPictures } from '../../../files'
import { letterOf } from '../../../letters'
import { newNo } from '../../../random'
import { refuse } from '../../../refuse'
import { checkedText, requiredText } from '../../../texts'

/** Those that most parcels go with come first. New ones go to the end, for their numbers are kept. */
const names = [
  ...['顺丰速运', '中通快递', '圆通速递', '韵达快递', '申通快递', '京东物流', '邮政快递', '极兔速递'],
  ...['德邦快递', '安能物流', '丹鸟物流', '跨越速运', '天地华宇', '优速快递', '壹米滴答', '宅急送'],
]
const often = 4

/** Who carries parcels. */
export const logisticsCompanies = names.map((logisticsCompanyName, index): LogisticsCompany => ({
  logisticsCompanyId: index + 1,
  logisticsCompanyName,
  firstPin: letterOf(logisticsCompanyName),
  oftenUse: index < often ? 1 : 0,
}))

function listed(id: ShippingForm['logisticsCompanyId']) {
  const company = logisticsCompanies.find(({ logisticsCompanyId }) => logisticsCompanyId === id)
  if (!company) throw refuse('请选择快递物流')
  return company.logisticsCompanyName
}

/** How a seller sends an order, with photos of the papers. */
export function shippedBy(form: ShippingForm, files: readonly UploadedFile[]): LogisticsBill {
  const { sendType, logisticsCompanyId, logisticsCompanyName, logisticsCode, sendNote } = form
  const companies = {
    1: () => listed(logisticsCompanyId),
    2: () => requiredText(logisticsCompanyName, '物流公司', 30),
    3: () => '',
  }
  return {
    logisticsBillCode: newNo(),
    sendTypeDesc: sendType === 3 ? '无需物流' : '快递物流',
    logisticsCompanyName: companies[sendType](),
    logisticsCode: sendType === 3 ? '' : requiredText(logisticsCode, '物流单号', 30),
    sendNote: checkedText(sendNote, '发货备注', 50),
    logisticsBillImg: keepPictures(files),
    logisticsRecordList: [{ stateDesc: '已发货', recordDesc: '商家已发货', recordTime: timeText() }],
  }
}
