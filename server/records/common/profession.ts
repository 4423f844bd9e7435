import type { Market, Profession } from '@contract/organisation'

const trades: [name: string, ...branches: string[]][] = [
  [
    '批发零售',
    '服装鞋帽',
    '茶叶酒水',
    '食品生鲜',
    '日用百货',
    '家居建材',
    '数码电器',
    '五金机电',
    '其他批发零售',
  ],
  ['生产制造', '纺织服装', '食品加工', '机械设备', '电子元件', '化工材料', '家具制造', '其他生产制造'],
  ['餐饮住宿', '餐饮服务', '酒店民宿', '茶馆咖啡'],
  ['信息技术', '软件开发', '互联网服务', '系统集成', '通信服务'],
  ['文化传媒', '广告设计', '影视制作', '出版印刷', '会议展览'],
  ['生活服务', '美容美发', '家政保洁', '维修服务', '摄影婚庆'],
  ['商务服务', '咨询管理', '财税法律', '人力资源', '金融保险'],
  ['交通物流', '货物运输', '仓储配送', '快递服务'],
  ['建筑房产', '建筑施工', '装饰装修', '房产中介', '物业管理'],
  ['教育医疗', '教育培训', '医疗健康', '体育健身'],
  ['农林牧渔', '种植', '养殖', '农产品加工'],
]

const idAt = (index: number) => String(index + 1).padStart(2, '0')

/** Trades with their branches. The id of a branch begins with that of its trade. */
export const professions: Profession[] = trades.map(([professionName, ...branches], index) => ({
  professionId: idAt(index),
  professionName,
  child: branches.map((name, place) => ({ professionId: idAt(index) + idAt(place), professionName: name })),
}))

const everyTrade = '00'
/** The trades to choose from in a search. Phones offer the branches of one entry only, so this one has those of all trades. */
export const searchedProfessions: Profession[] = [
  {
    professionId: everyTrade,
    professionName: '全部行业',
    child: professions.flatMap(({ child = [] }) => child),
  },
]

/** Whether all trades fit what was chosen. */
export const isAnyTrade = (professionId: string) => !professionId || professionId === everyTrade

/** The names from the trade down, or undefined for an unknown id. */
export function professionNames(id: string) {
  const trade = professions.find(({ professionId }) => id.startsWith(professionId))
  const branch = trade?.child!.find(({ professionId }) => professionId === id)
  return trade && branch && [trade.professionName, branch.professionName]
}

/** The name of a trade or branch alone; empty for an unknown id. */
export const professionName = (id: string) =>
  professions.flatMap((trade) => [trade, ...trade.child!]).find(({ professionId }) => professionId === id)
    ?.professionName ?? ''

interface PlacedMarket extends Market {
  /** The trades that are at home there. */
  tradeIds: string[]
}

const markets: PlacedMarket[] = [
  { marketId: '1', marketName: '城西茶叶市场', cityAreaId: '330100', tradeIds: ['01', '11'] },
  { marketId: '2', marketName: '钱江服装批发市场', cityAreaId: '330100', tradeIds: ['01', '02'] },
  { marketId: '3', marketName: '甬江小商品市场', cityAreaId: '330200', tradeIds: ['01'] },
  { marketId: '4', marketName: '三江建材市场', cityAreaId: '330200', tradeIds: ['01', '09'] },
  { marketId: '5', marketName: '锦江服饰广场', cityAreaId: '510100', tradeIds: ['01', '02'] },
  { marketId: '6', marketName: '北郊农产品市场', cityAreaId: '110100', tradeIds: ['01', '11'] },
  { marketId: '7', marketName: '浦江轻纺市场', cityAreaId: '310100', tradeIds: ['01', '02'] },
  { marketId: '8', marketName: '珠江电子市场', cityAreaId: '440100', tradeIds: ['01', '04'] },
  { marketId: '9', marketName: '运河食品市场', cityAreaId: '330100', tradeIds: ['01', '02'] },
  { marketId: '10', marketName: '东海水产市场', cityAreaId: '330200', tradeIds: ['01', '11'] },
  { marketId: '11', marketName: '蜀南香料市场', cityAreaId: '510100', tradeIds: ['01', '02'] },
]

/** The markets of a trade or branch, or of all; in one city or in all. */
export const marketsOf = (professionId: string, cityAreaId = ''): Market[] =>
  markets
    .filter(({ tradeIds }) => isAnyTrade(professionId) || tradeIds.includes(professionId.slice(0, 2)))
    .filter((market) => !cityAreaId || market.cityAreaId === cityAreaId)
    .map(({ tradeIds: _, ...market }) => market)

export const findMarket = (id: string) => markets.find(({ marketId }) => marketId === id)
