import type { Place } from '@contract/im-wire'
import { ago, now } from '../clock'
import { sql } from '../database'
import { markRead } from '../im/conversations'
import { keep, revoke } from '../im/messages'
import { secret } from '../random'
import { setRefusal } from '../records/contacts/refusal'
import { asEmployee, personal, type Identity } from '../records/identity/identity'
import { nameFor, profileOf } from '../records/identity/profile'
import type { Organisations } from './organisations'
import { picture, type People } from './people'

/**
 * What two have said. A line "5 19:02" is a time so many days ago, "35" so many minutes ago; all others begin with "<"
 * for the first of the two and ">" for the second.
 */
const tea = `
5 19:02
> 晓梅，上次你带的龙井还有吗？我爸念叨好几天了
< 有的，今年明前的还剩一点
< 他喝得惯吗？会不会觉得淡
> 他说比我买的好喝多了😄
> 我买的那个两百多一斤呢……
< 你那个多半是去年的陈茶
< 给你看看今年的
< [图片]goods-01
> 这罐子好看，送人也合适
< 一罐二两半，要几罐？
> 先来四罐，两罐给我爸，两罐送我导师
< 好，明天我去店里给你装
> 多少钱？我转你
< 等你拿到再说，不急
5 21:40
> 对了，泡的时候水温多少？他总用开水烫
< 八十度左右，水开了晾两三分钟
< 先倒水再放茶叶，不要盖盖子
> 怪不得每次都泡得发黄
> 我截图发给他了，他说你是专家哈哈
4 08:15
< 茶叶装好了，今天放在店里还是给你寄过去？
> 我中午正好路过西湖边，去拿吧
< 行，我一点前都在
4 12:46
> 到门口了
< 进来，里面坐，刚泡了一壶
4 14:20
> 谢谢招待！那个桂花红茶也很香
< 喜欢下次给你留一点，秋天的新桂花更好
> 茶钱转你了，别不收啊
< 收到了，多转了二十
> 算茶水费😁
4 20:31
> 我爸喝上了，说这个才叫龙井
< 那就好，让他别放冰箱门上，容易串味
> 放哪里好？
< 密封好，放冷藏室最里面
> 收到，林老师
3 18:05
< 周六天气不错，要不要一起去爬山？佳怡也去
> 去哪里？
< 九溪，走到龙井村，大概两个半小时
> 可以啊，几点？
< 早上八点，九溪公交站集合
> 八点……周末……
< 那八点半？
> 成交
> 要带什么吗
< 水和帽子就行，中午在村里吃农家菜
> 我把新买的包背上
> [图片]goods-09
< 这么大，你是要去露营吗
> 可以装零食
< 那你负责零食
> 没问题，橘子吃吗？我妈刚寄了一箱
> [图片]goods-05
< 吃！
3 21:12
> 佳怡说她要带她的狗
< 团团吗？可以呀，村里那家店让带狗
> 那我得穿双耐脏的鞋
2 07:58
< 我出门啦
> 我也快了，刚下楼
2 08:33
> 我到了，你们在哪
< 站牌后面的小卖部，买水
> 看到你了
2 16:47
> 腿要断了
< 才十一公里！
> 佳怡的狗都走不动了
< 哈哈哈，照片我晚上发群里
> 下次走平路
1 10:20
< 店里到了一批新的白茶，有空来试试
> 这周忙，下周二下午行吗
< 行，给你留着
1 22:05
> 忘了问，你们店周二几点关门？
< 晚上八点，你六点前到就来得及
95
> 我同事也想买龙井，能一起带两罐吗
< 可以，让他尽快定，就剩七罐了
> 好嘞，我这就问他
`

const idea = `
3 09:30
> 林姐，我的公司名字报上去了，在审核
< 恭喜思远！叫什么名字？
> 思远文化传媒
< 很大气，要帮忙就说
1 15:10
> 想请教一下，你们茶园的宣传片找人拍了吗
< 还没有，正想找人
42
> 那我先出个方案给你看看？免费的
> 时长三分钟左右，春茶季之前能拍完
`

const dog = `
2 19:20
> 今天太开心了！团团回家睡到现在
< 它最后是被你抱下山的吧
> 是一鸣抱的🤦
> 这个蜂蜜就是村里买的那家，你要吗？
> [图片]goods-11
< 帮我带一瓶
1 11:03
< [语音]
> 好呀，周末见！
`

const advert = `
4 13:22
> 林总，有个稳赚的项目了解一下？
> 三个月翻倍，名额不多
< 不用了，谢谢
4 13:40
> 再考虑考虑嘛，我拉你进群
`

const trade = `
2 09:12
< 吴总，样品寄出了，注意查收
> 收到，包装很用心
> 客户想要小罐装，能做吗？
< 能做，五百罐起
1 16:30
> 报价发错了，稍等 [撤回]
> 五百罐的话，单价还能再谈吗？
< 明天我让赵敏把报价单发给您
`

const welcome = `
5 10:00
< 您好，欢迎使用Vemo！我是平台客服，使用中有任何问题都可以在这里问我。
`

const help = `${welcome}
5 10:06
> 请问怎么把店长换成别人？
< 请打开“组织架构”，给新店长设置职位，再到他的“员工业务”里设置权限。
> 找到了，谢谢
< 不客气，祝您生意兴隆！
`

const shop = `
1 09:05
> 林总，昨天门店卖了三十二罐，龙井快断货了
< 赵敏在补，后天到
> 好的
1 18:20
> 橱窗换成白茶了，您看看
> [图片]goods-02
< 不错，灯再亮一点
18
> 有位客人想订两百份伴手礼，您方便接电话吗？
`

const supply = `
2 14:00
> 包装厂的报价出来了，比上次低百分之五
< 好，先订两千个
> 已经下单，下周三到货
`

const orders = `
3 11:15
< 这周的经营周报看了吗？
> 看了，线上涨得不错，门店持平
< 周一开会一起对一下
> 行，我准备数据
`

const team = `
6 09:30
> 林老师，欢迎加入海川！以后茶叶这块就拜托您把关了
< 吴总客气，有样品随时寄给我
> 今晚团队聚餐，您有空吗？
< 有空，地址发我
`

function timeOf(line: string) {
  const [days, clock] = line.split(' ')
  if (!clock) return now() - Number(days) * 60
  const [hours, minutes] = clock.split(':').map(Number)
  const date = new Date(now() * 1000)
  date.setDate(date.getDate() - Number(days))
  date.setHours(hours!, minutes!, 0)
  return date.getTime() / 1000
}

const pictureSide = 600

function contentOf(text: string) {
  const [, kind, name = ''] = /^\[(图片|语音)\](.*)$/.exec(text) ?? []
  if (kind === '图片') {
    const info = { imageUrl: picture(name), width: pictureSide, height: pictureSide, size: 12_000 }
    return {
      type: 'image',
      payload: { imageFormat: 3, imageInfoArray: [0, 1].map((type) => ({ type, ...info })) },
    }
  }
  if (kind === '语音')
    return { type: 'audio', payload: { remoteAudioUrl: '/files/seed/voice.wav', size: 35_652, second: 4 } }
  return { type: 'text', payload: { text } }
}

/** Lets two people have chatted. The first of them has read all but the last `unread` messages, the other one all. */
function chat(first: Identity, second: Identity, script: string, unread = 0) {
  const [one, other] = [first, second].map((side) => profileOf(side.identyType, side.identyCode))
  const said: Place[] = []
  let time = 0
  for (const line of script.match(/.+/g)!) {
    if (!/^[<>]/.test(line)) {
      time = timeOf(line)
      continue
    }
    time += 20 + (line.length % 9) * 5
    const [sender, receiver, reader] = line.startsWith('<') ? [one!, other!, second] : [other!, one!, first]
    const isRevoked = line.endsWith(' [撤回]')
    const ID = `${(time * 1000).toString(36).padStart(9, '0')}-${secret().slice(0, 12)}`
    const [nick, avatar] = [nameFor(reader, sender), sender.logo]
    const body = { ...contentOf(line.slice(2).replace(' [撤回]', '')), cloudCustomData: '', nick, avatar }
    keep({
      ID,
      sender: sender.imUserId,
      receiver: receiver.imUserId,
      time,
      revoked: 0,
      body: JSON.stringify(body),
    })
    if (isRevoked) ago(now() - time, () => revoke(sender.imUserId, ID))
    said.push({ time, ID })
  }
  for (const [reader, writer, left] of [
    [one!, other!, unread],
    [other!, one!, 0],
  ] as const)
    markRead(reader.imUserId, writer.imUserId, said.at(-1 - left)!)
}

/** Chats that read like real ones. */
export function seedChats(people: People, orgs: Organisations) {
  const lin = personal(people.lin)
  const linAtTea = asEmployee(orgs.linAtTea)
  const { service, lin: _, ...others } = people
  chat(personal(service), lin, help)
  for (const person of Object.values(others)) chat(personal(service), personal(person), welcome)
  chat(lin, personal(people.ma), advert)
  setRefusal(lin, personal(people.ma), true)
  chat(lin, personal(people.he), dog)
  chat(lin, personal(people.chen), idea, 2)
  chat(lin, personal(people.zhou), tea)
  chat(linAtTea, asEmployee(orgs.wangAtTea), orders)
  chat(linAtTea, asEmployee(orgs.zhaoAtTea), supply)
  chat(linAtTea, asEmployee(orgs.wuAtTrade), trade)
  chat(linAtTea, asEmployee(orgs.liAtTea), shop, 1)
  chat(asEmployee(orgs.linAtTrade), asEmployee(orgs.wuAtTrade), team)
  // Who has chatted has been signed in.
  sql("UPDATE imAccount SET phone = 'sample'")
}
