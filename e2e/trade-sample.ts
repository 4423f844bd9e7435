import type { QuickOrder } from '@contract/quick-trade'
import type { PageData } from '@contract/calls'
import type { GoodsTile } from '@/components/goods/GoodsGrid.vue'
import shopLogo from '../server/seed/pictures/org-01.png?no-inline'
import otherLogo from '../server/seed/pictures/org-02.png?no-inline'
import staffLogo from '../server/seed/pictures/avatar-02.png?no-inline'

const files = import.meta.glob<string>('../server/seed/pictures/goods-*', {
  eager: true,
  import: 'default',
  query: '?no-inline',
})
export const picture = (name: string) =>
  Object.entries(files).findLast(([file]) => file.includes(`/goods-${name}.`))?.[1] ?? ''
export { otherLogo, shopLogo, staffLogo }

/** Answers as a server on the same machine does. */
export const answer = async <Data>(data: Data, time = 120) => {
  await new Promise((resolve) => setTimeout(resolve, time))
  return data
}
export const page = <Entry>(records: Entry[]): Promise<PageData<Entry>> =>
  answer({ records, total: records.length, pages: 1 })

const tile = (
  goodsCode: string,
  goodsName: string,
  file: string,
  minSellPrice: number,
  note: string,
  minMarketPrice?: number,
): GoodsTile => ({ goodsCode, goodsName, mainImgUrl: picture(file), minSellPrice, note, minMarketPrice })

export const goods: GoodsTile[] = [
  tile('1', '明前西湖龙井 特级 2026年春茶 罐装250克', '01', 398, '已售 1200 件', 468),
  tile('2', '正山小种 礼盒装 300克', '13', 158.5, '已售 860 件', 198),
  tile('3', '宜兴紫砂壶 西施壶 180毫升 原矿朱泥', '15', 460, '已售 52 件'),
  tile('4', '福鼎白毫银针 100克', '14', 328, '已售 310 件'),
  tile('5', '骨瓷茶杯配碟 200毫升', '02', 36.8, '已售 2100 件', 49),
  tile('6', '赣南脐橙 整箱5斤 现摘现发', '05', 26.9, '已售 3.2万 件'),
  tile('7', '洋槐蜂蜜 500克 玻璃瓶装', '11', 32.5, '已售 900 件'),
  tile('8', '纯棉圆领T恤 男女同款', '12', 59, '已售 2600 件', 89),
]

export const specs = [
  { specName: '等级', specValues: ['特级', '一级', '雨前'].map((specValue) => ({ specValue })) },
  {
    specName: '包装',
    specValues: ['罐装250克', '礼盒500克', '试喝装50克'].map((specValue) => ({ specValue })),
  },
]
const kinds: [grade: string, pack: string, price: number, saleNum: number, minBuyNum?: number][] = [
  ['特级', '罐装250克', 398, 120],
  ['特级', '礼盒500克', 880, 16],
  ['一级', '罐装250克', 268, 320],
  ['一级', '试喝装50克', 49.9, 0],
  ['雨前', '罐装250克', 128, 640, 2],
]
export const skus = kinds.map(([grade, pack, sellPrice, saleNum, minBuyNum = 1], index) => ({
  goodsCode: '1',
  goodsSkuCode: String(index),
  specValue: `${grade},${pack}`,
  skuAttrs: [grade, pack],
  sellPrice,
  saleNum,
  minBuyNum,
  skuImgUrl: index === 1 ? picture('13') : picture('01'),
}))

const bill = {
  logisticsBillCode: '1',
  logisticsCompanyName: '顺丰速运',
  logisticsCode: 'SF1420038821057',
  sendTypeDesc: '快递物流公司',
  sendNote: '易碎品，轻拿轻放',
  logisticsBillImg: [picture('13'), picture('01')],
  logisticsRecordList: [
    ['派送中', '【杭州市】快递员李师傅 136 0000 7788 正在为您派件，请保持电话畅通', '2026-03-20 08:41'],
    ['运输中', '【杭州市】快件已到达 杭州西湖集散点', '2026-03-20 06:12'],
    ['运输中', '【金华市】快件已发往 杭州转运中心', '2026-03-19 23:05'],
    ['已揽收', '【武夷山市】顺丰速运 已收取快件', '2026-03-19 16:30'],
    ['已发货', '商家已发货，等待揽收', '2026-03-19 15:02'],
  ].map(([stateDesc, recordDesc, recordTime]) => ({
    stateDesc: stateDesc!,
    recordDesc: recordDesc!,
    recordTime: recordTime!,
    ...(stateDesc === '派送中' ? { appIcon: 'truck' } : {}),
  })),
}
const quickLine = (key: string, name: string, skuName: string, sellPrice: number, goodsAmount: number) => ({
  quickGoodsSkuCode: key,
  quickGoodsName: name,
  skuName,
  sellPrice,
  goodsAmount,
})
const quickOrder = (order: Partial<QuickOrder>): QuickOrder => ({
  quickOrderCode: '',
  orgCode: '1',
  sellerOrgName: '杭州青禾茶业有限公司',
  sellerOrgLogo: shopLogo,
  sellerEmployeeName: '赵敏',
  sellerEmployeeOutsideName: '',
  buyerUserImUserId: '1',
  buyerName: '宁波海川贸易有限公司',
  buyerLogo: otherLogo,
  buyerOrgName: '宁波海川贸易有限公司',
  buyerOrgLogo: otherLogo,
  orgReceiveAccount: '',
  payMoney: 0,
  buyerEmployeeName: '吴海川',
  buyerEmployeeOutsideName: '',
  state: 0,
  orderStateDesc: '',
  payStateDesc: '未付款',
  createTime: '2026-03-18 09:12',
  receiver: '吴海川',
  phone: '138 0000 0007',
  receiveAddr: '浙江省宁波市鄞州区钟公庙街道 天童南路 700 号',
  buyerNote: '',
  sellerNote: '',
  goodsMoney: 0,
  postageMoney: 0,
  money: 0,
  quickOrderGoodsList: [],
  buyerCancleTips: '取消后，卖家不再备货',
  buyerAdvancePayTips: '货款马上转给卖家',
  buyerDeliveryTip: '请确认货物已收到',
  orderLogList: [],
  ...order,
})
export const quickOrders: QuickOrder[] = [
  quickOrder({
    quickOrderCode: 'Q26031800018',
    state: 0,
    orderStateDesc: '待发货',
    goodsMoney: 15640,
    postageMoney: 120,
    money: 15760,
    buyerNote: '开增值税专票',
    quickOrderGoodsList: [
      quickLine('1', '雨前龙井 口粮茶', '500克/袋', 128, 80),
      quickLine('2', '滇红金芽', '罐装150克', 88, 40),
      quickLine('3', '桂花乌龙', '独立小袋30包', 45, 30),
      quickLine('4', '包装礼袋', '大号', 3, 100),
    ],
    orderLogList: [{ title: '买家提交订单', content: '', createTime: '2026-03-18 09:12' }],
    showBuyerCancleButton: true,
    showPayButton: true,
    buyerUpdateAddress: true,
    showSellerCancleButton: true,
    sellerSendGoodsButton: true,
    sellerUpdateAddress: true,
    showPostageButton: true,
    showGoodsPriceButton: true,
    showSellerNoteButton: true,
  }),
  quickOrder({
    quickOrderCode: 'Q26031600007',
    state: 10,
    orderStateDesc: '已发货',
    payStateDesc: '已付款',
    goodsMoney: 2640,
    postageMoney: 0,
    money: 2640,
    createTime: '2026-03-16 14:30',
    quickOrderGoodsList: [quickLine('2', '滇红金芽', '罐装150克', 88, 30)],
    showBuyerApplyRefundButton: true,
    buyerAdvancePayButton: true,
    showBuyerDeliveryButton: true,
    logisticsBill: bill,
    showSellerNoteButton: true,
  }),
  quickOrder({
    quickOrderCode: 'Q26030900002',
    state: 50,
    orderStateDesc: '已收货',
    payStateDesc: '已付款',
    goodsMoney: 920,
    postageMoney: 0,
    money: 920,
    createTime: '2026-03-09 11:05',
    quickOrderGoodsList: [quickLine('5', '宜兴紫砂壶 西施壶', '180毫升', 460, 2)],
  }),
]
