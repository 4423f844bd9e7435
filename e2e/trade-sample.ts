import type { PageData } from '@contract/calls'
import type { GoodsTile } from '@/components/goods/GoodsGrid.vue'
import shopLogo from '../server/seed/pictures/org-01.png?no-inline'
import staffLogo from '../server/seed/pictures/avatar-02.png?no-inline'

const files = import.meta.glob<string>('../server/seed/pictures/goods-*', {
  eager: true,
  import: 'default',
  query: '?no-inline',
})
export const picture = (name: string) =>
  Object.entries(files).findLast(([file]) => file.includes(`/goods-${name}.`))?.[1] ?? ''
export { shopLogo, staffLogo }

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
