const rowsTotal = 100_000
const conversations = 200

const words =
  '报价 发货 明天 合同 样品 订单 付款 物流 仓库 客户 已经 收到 谢谢 请问 价格 数量 颜色 尺寸 好的 稍等'.split(
    ' ',
  )

/** One message as the app stores it. */
function message(number: number) {
  const text = Array.from(
    { length: 12 },
    (_, place) => words[(number * 7 + place * place * 3) % words.length],
  ).join('')
  const [me, other] = ['10000001', `2000${number % conversations}`]
  return {
    ID: `144115${number}-${1700000000 + number}`,
    myImUserId: me,
    targetImUserId: other,
    type: 'text',
    payload: JSON.stringify({ text: number % 1000 ? text : `${text}发票抬头` }),
    conversationID: `C2C${other}`,
    to: number % 2 ? me : other,
    from: number % 2 ? other : me,
    flow: number % 2 ? 'in' : 'out',
    time: 1700000000 + number,
    status: 'success',
    isRevoked: 'false',
    nick: `客户${number % conversations}`,
    avatar: `https://example.com/files/${number % conversations}.jpg`,
    isPeerRead: 'true',
    cloudCustomData: '',
  }
}

export const makeRows = (n: number) => Array.from({ length: n }, (_, i) => message(i))
