import { frontDesk } from '@rules/businesses'
import { register } from '../records/account/account'
import { findMarket, professionNames } from '../records/common/profession'
import { regionNames } from '../records/common/region'
import { addEmployee } from '../records/organisation/employee'
import { addOrganisation, business } from '../records/organisation/organisation'
import { picture } from './people'

type Company = [
  shortName: string,
  professionId: string,
  marketId: string,
  orgDesc: string,
  reception?: number,
]

/** Organisations to be found as service providers. `reception` says how many sit at the front desk. */
export const companies: Company[] = [
  ['椒香源', '0103', '11', '汉源花椒、海南白胡椒产地直采，支持餐饮定制研磨。', 3],
  ['云岭干货', '0103', '11', '菌菇、辣椒、八角桂皮等干杂批发，当天下单次日送达。', 1],
  ['蜀味坊', '0103', '11', '火锅底料与复合调味料，自有检测室，小批量可打样。', 1],
  ['山里红食品', '0103', '9', '红枣、枸杞、核桃等滋补干果，工厂直供商超。'],
  ['鲜稻农品', '0103', '9', '东北大米、五常稻花香，提供真空小包装代工。', 1],
  ['橄榄树粮油', '0103', '9', '食用油与杂粮一站式配送，服务杭州两百多家食堂。', 3],
  ['潮汐水产', '0103', '10', '舟山带鱼、梭子蟹、冻虾仁，自有冷链车队。', 1],
  ['海之味冻品', '0103', '10', '冷冻水产与预制菜批发，整柜零担均可。'],
  ['云雾山茶行', '0102', '1', '高山绿茶、黄山毛峰，茶农合作社直供。', 1],
  ['一叶红', '0102', '1', '正山小种与滇红，代客拼配，提供礼盒设计。', 3],
  ['陶然茶器', '0102', '1', '紫砂壶、盖碗与旅行茶具，支持刻字。'],
  ['青瓦酒坊', '0102', '9', '四川原浆白酒与黄酒，婚宴团购可送货上门。', 1],
  ['锦书女装', '0101', '5', '原创棉麻女装，每周上新，支持一件代发。', 1],
  ['小野童装', '0101', '5', 'A类面料婴童服饰，现货两千余款。', 3],
  ['步云鞋业', '0101', '5', '真皮休闲鞋与劳保鞋，四川本地工厂。'],
  ['素衣服饰', '0101', '2', '工作服、衬衫与校服定制，七天出样。', 1],
  ['暖山羽绒', '0101', '2', '羽绒服与户外冲锋衣，反季清仓长期供货。'],
  ['晴天伞业', '0104', '3', '晴雨伞、广告伞定制，五十把起订。', 1],
  ['好家日用', '0104', '3', '收纳、清洁、厨房小百货，社区团购优选货源。', 3],
  ['彩虹文具', '0104', '3', '学生文具与办公用品，企业集采月结。'],
  ['木棉家纺', '0104', '2', '四件套、毛巾与酒店布草，可绣标。', 1],
  ['坚石建材', '0105', '4', '瓷砖、岩板与石材加工，免费量尺。', 1],
  ['光合照明', '0105', '4', '工程灯具与智能照明方案，质保五年。'],
  ['匠心五金', '0107', '4', '门锁、铰链、紧固件上万种现货。', 1],
  ['织云纺织', '0201', '2', '棉、麻、天丝面料织造，常备坯布三十万米。', 1],
  ['锦绣印染', '0201', '5', '数码印花与活性染色，小单快反三天交货。', 3],
  ['经纬制衣', '0201', '2', '针织服装代工，年产能八十万件。'],
  ['禾味食品', '0202', '9', '糕点、坚果炒货代工贴牌，具备出口资质。', 1],
  ['红椒坊酱料', '0202', '11', '豆瓣酱、辣椒油代加工，配方保密。', 1],
  ['海丰果蔬加工', '0202', '9', '冻干水果与脱水蔬菜，提供原料检测报告。'],
]

/** Women and men in turn, each with a face of their own. */
const staff = ['沈若兰', '韩志远', '苏晓彤', '邓文杰', '罗美玲', '彭海波', '曾雨晴', '蒋立新']

/** Each with the person who runs it. */
export const seedCompanies = () =>
  companies.forEach(([orgShortName, professionId, marketId, orgDesc, reception = 0], index) => {
    const { marketName, cityAreaId } = findMarket(marketId)!
    const [province, city] = regionNames(cityAreaId)!
    const number = String(index + 1).padStart(2, '0')
    const orgLogo = picture(`company-${number}`)
    const { orgCode } = addOrganisation({
      orgCode: `3301001002${number}`,
      orgShortName,
      orgDesc,
      orgLogo,
      professionId,
      marketId,
      marketName,
      orgName: `${city!.replace('市', '')}${orgShortName}有限公司`,
      professionName: professionNames(professionId)!.join('-'),
      personnelValue: '10-50人',
      mergerName: `${province}-${city}`,
      orgAddress: `${marketName}${1 + (index % 5)}区${101 + index}号`,
      cityAreaId,
      openBusinesses: index % 2 ? [business.purchase] : [business.purchase, business.quick],
    })
    for (let place = 0; place <= reception; place++) {
      const person = (index + place) % staff.length
      const employeeName = staff[person]!
      const employeeLogo = picture(`avatar-${13 + person}`)
      const { userAccountNo } = register({
        phone: `139000${number}0${place}0`,
        nickName: employeeName,
        userLogo: employeeLogo,
        sex: person % 2 ? 1 : 2,
      })
      addEmployee({
        orgCode,
        userAccountNo,
        employeeName,
        employeeLogo,
        ...(place ? { jobName: '客服', bizTypes: [frontDesk] } : { jobName: '总经理', mainManager: 1 }),
      })
    }
  })
