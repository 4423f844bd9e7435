import { company } from '@rules/company'

const document = (intro: string, ...articles: [heading: string, text: string][]) =>
  [
    '<p align="center">示范文本，正式使用前请交由专业律师审定</p>',
    `<p>${intro}</p>`,
    ...articles.map(([heading, text], index) => `<h3>${index + 1}. ${heading}</h3><p>${text}</p>`),
  ].join('')

const common: [string, string][] = [
  ['变更与终止', '如需停用本业务，请联系客服。停用后已产生的记录按法律法规要求的期限保存。'],
  ['联系我们', `对本协议有疑问，请联系${company.name}，客服电话${company.hotline}。`],
]

/** What an organisation agrees to when it opens a business. */
export const protocols = {
  stock: document(
    `本协议由您所在的企业/组织与${company.name}订立，自勾选同意并开通库存业务时生效。`,
    ['服务内容', '商品库存在发布商品时填写，库存业务暂无单独的功能。本业务不收取费用。'],
    ['数据责任', '库存数量由您的员工录入，您应当保证其真实、准确，并自行与实物核对。'],
    ...common,
  ),
  shop: document(
    `本协议由您所在的企业/组织与${company.name}订立，自勾选同意并缴清开店费用时生效。`,
    ['服务内容', '开店后，您可以在商城向所有人销售商品，并使用订单、物流和售后管理。'],
    ['费用', '开店费用以付款页面列出的为准。全部缴清后店铺自动开通。'],
    ['商品与价格', '您销售的商品应当合法、来源清楚，描述、价格和库存应当真实。'],
    ['消费者保障', '您应当按承诺发货，并在买家提出售后申请后3天内处理，逾期视为同意。'],
    [
      '货款结算',
      `货款由平台代收，买家收货7天后扣除${company.feePercent}%的支付手续费，结算到您绑定的银行账户。`,
    ],
    ...common,
  ),
  supply: document(
    `本协议由您所在的企业/组织与${company.name}订立，自勾选同意并开通供应业务时生效。`,
    ['服务内容', '供应业务用于向其他企业展示供应目录，并接受其采购。本业务不收取费用。'],
    ['商品与价格', '您展示的商品应当可以合法销售，价格、数量和交货期限应当真实。'],
    ['履约与售后', '您应当按约定供货、开具票据并承担售后责任。因此产生的纠纷由交易双方协商解决。'],
    ...common,
  ),
}
