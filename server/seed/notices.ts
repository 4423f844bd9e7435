import { withQuery } from '@rules/addresses'
import { now } from '../clock'
import { employeeCodePage } from '../records/account/qrcode'
import { askShopWebLogin, shopWebLoginPage } from '../records/account/shop-web-login'
import { orgAppliesOf } from '../records/applying/org-apply'
import { asEmployee, personal, type Identity } from '../records/identity/identity'
import { notify, readNotices } from '../records/identity/notice'
import type { Organisations } from './organisations'
import type { People } from './people'

const hour = 3600
const day = 24 * hour

/** Notices of the past days; some open pages that nothing else leads to. */
export function seedNotices(people: People, orgs: Organisations) {
  const { orgCode } = orgs.tea
  const tea = asEmployee(orgs.linAtTea)
  const lin = personal(people.lin)
  const returned = orgAppliesOf(people.chen.userAccountNo).find((apply) => apply.state === -1)!

  const tell = (to: Identity, age: number, title: string, content: string, route = '') =>
    notify(to, {
      title,
      content,
      parseCreateTime: now() - age,
      page: route,
    })

  for (const person of Object.values(people))
    tell(
      personal(person),
      40 * day,
      '欢迎使用Vemo',
      '完善个人资料，让朋友和客户更快找到您。',
      '/pages/mgr/personal/person-info/person-info',
    )
  tell(
    lin,
    3 * day,
    '商家后台登录',
    '青禾茶业的商家后台请求用您的账号登录，请确认。',
    shopWebLoginPage(askShopWebLogin(30 * day)),
  )
  readNotices(lin)
  tell(
    lin,
    2 * day,
    '业务邀请',
    '兴业银行的孙悦邀请您建立业务关系。',
    employeeCodePage(orgs.sunAtBank.orgEmployeeNo),
  )
  tell(
    lin,
    day,
    '交易提醒',
    '您与青禾茶业的交易订单有新的进展。',
    withQuery(
      '/pages/mgr/personal/service-provider/service-provider-biz/quick-trade/order/quick-order-list',
      { sellerOrgCode: orgCode },
    ),
  )
  tell(lin, 3 * hour, '系统维护通知', '平台将于本周日凌晨2点至4点进行维护，期间部分功能可能无法使用。')
  tell(
    personal(people.chen),
    5 * day,
    '认证申请被退回',
    `“${returned.orgName}”的简称与营业执照不符，请修改后重新提交。`,
    withQuery('/pages/open/org/apply/org-apply-update', { orgApplyNo: returned.orgApplyNo }),
  )

  for (const [index, number] of ['一', '二', '三', '四', '五', '六', '七', '八'].entries())
    tell(tea, (38 - index * 4) * day, '经营周报', `第${number}周的经营周报已生成，请在帐目工作台查看。`)
  readNotices(tea)
  tell(
    tea,
    4 * day,
    '员工业务变更',
    '赵敏已成为商品交易管理员，可在此调整她的业务权限。',
    withQuery('/pages/mgr/org/org-structure/employee-manage/employee-business/emp-biz-set', {
      orgCode,
      orgEmployeeNo: orgs.zhaoAtTea.orgEmployeeNo,
      bizType: 7,
    }),
  )
  tell(
    tea,
    2 * day,
    '供应设置提醒',
    '还没有为客户周一鸣设置供应的商品分类。',
    withQuery('/pages/mgr/org/customer-manage/set-service/supply-set/supply-set', {
      orgCode,
      customerType: 1,
      customerCode: people.zhou.userAccountNo,
    }),
  )
  tell(
    tea,
    day,
    '客户交易提醒',
    '客户周一鸣有待处理的交易订单。',
    withQuery('/pages/mgr/org/customer-manage/customer-biz/quick-trade/order/quick-order-list', {
      orgCode,
      buyerType: 1,
      buyerCode: people.zhou.userAccountNo,
      buyerOrgCode: '',
    }),
  )
  tell(
    tea,
    2 * hour,
    '新的加入申请',
    '马骏、何佳怡申请加入青禾茶业，请及时处理。',
    withQuery('/pages/mgr/org/org-structure/employee-manage/apply/apply-list', { orgCode }),
  )
  tell(
    asEmployee(orgs.wuAtTrade),
    day,
    '交易提醒',
    '海川贸易与青禾茶业的采购订单有新的进展。',
    withQuery('/pages/mgr/org/service-manage/service-provider-biz/quick-trade/order/quick-order-list', {
      orgCode: orgs.wuAtTrade.orgCode,
      sellerOrgCode: orgCode,
    }),
  )
  tell(asEmployee(orgs.linAtTrade), 6 * day, '欢迎加入', '海川贸易欢迎您的加入！')
}
