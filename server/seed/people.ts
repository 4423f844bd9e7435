import { customerServiceNo, register } from '../records/account/account'
import { realAuths } from '../records/account/real-auth'
import { samplePhones } from './phones'

/** Goods are photographed, all else is drawn. */
export const picture = (name: string) => `/files/seed/${name}.${name.startsWith('goods-') ? 'webp' : 'png'}`

/** Everybody of the sample data. */
export function seedPeople() {
  const woman = { sex: 2, realAuth: 1, fullAreaName: '浙江省-杭州市-西湖区' }
  const man = { ...woman, sex: 1 }
  const people = {
    lin: register({
      ...woman,
      phone: samplePhones.manager,
      nickName: '林晓梅',
      userLogo: picture('avatar-01'),
      userSign: '一杯好茶，一天好心情',
    }),
    zhou: register({
      ...man,
      phone: samplePhones.person,
      nickName: '周一鸣',
      userLogo: picture('avatar-02'),
      realAuth: 0,
    }),
    chen: register({
      ...man,
      phone: samplePhones.applicant,
      nickName: '陈思远',
      userLogo: picture('avatar-07'),
      userSign: '正在创业的路上',
    }),
    wang: register({
      ...man,
      phone: samplePhones.subManager,
      nickName: '老王',
      userLogo: picture('avatar-05'),
    }),
    li: register({
      ...woman,
      phone: samplePhones.shopManager,
      nickName: '婷婷',
      userLogo: picture('avatar-06'),
    }),
    zhao: register({
      ...woman,
      phone: samplePhones.trader,
      nickName: '赵敏',
      userLogo: picture('avatar-08'),
    }),
    wu: register({
      ...man,
      phone: samplePhones.otherManager,
      nickName: '吴海川',
      userLogo: picture('avatar-04'),
      userSign: '诚信经营，合作共赢',
      fullAreaName: '浙江省-宁波市-鄞州区',
    }),
    sun: register({ ...woman, phone: samplePhones.banker, nickName: '孙悦', userLogo: picture('avatar-12') }),
    he: register({ ...woman, phone: '13800000009', nickName: '何佳怡', userLogo: picture('avatar-03') }),
    ma: register({ ...man, phone: '13800000010', nickName: '马骏', userLogo: picture('avatar-09') }),
    zheng: register({ ...man, phone: '13800000011', nickName: '郑国强', userLogo: picture('avatar-11') }),
    service: register({
      userAccountNo: customerServiceNo,
      phone: samplePhones.customerService,
      nickName: 'Vemo客服',
      userLogo: '/icon-192.png',
      realAuth: 1,
    }),
  }
  const { lin, chen, wang, li, zhao, wu, sun, he, ma, zheng, service } = people
  // No district has these numbers.
  for (const [{ userAccountNo }, truename, idCardNo] of [
    [lin, '林晓梅', '330199198503120021'],
    [chen, '陈思远', '330199199308210018'],
    [wang, '王建国', '330199197806050038'],
    [li, '李婷', '330199199004170045'],
    [zhao, '赵敏', '330199198811090020'],
    [wu, '吴海川', '330199198102260015'],
    [sun, '孙悦', '330199199207300049'],
    [he, '何佳怡', '330199199509080029'],
    [ma, '马骏', '330199198705140039'],
    [zheng, '郑国强', '330199197401190016'],
    [service, '沈静', '330199199112030023'],
  ] as const)
    realAuths.add({ userAccountNo, truename, idCardNo })
  return people
}

export type People = ReturnType<typeof seedPeople>
