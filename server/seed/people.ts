import { register } from '../records/account'

/** The phone numbers of the people to try the app with. */
export const samplePhones = {
  /** Main manager of one organisation with every business open, plain employee of a second. */
  manager: '13800000001',
  /** Belongs to no organisation. */
  person: '13800000002',
  /** Applied for two organisations: one under review, one returned. */
  applicant: '13800000003',
}

export const picture = (name: string) => `/files/seed/${name}.png`

export function seedPeople() {
  register({
    phone: samplePhones.manager,
    nickName: '林晓梅',
    userLogo: picture('avatar-01'),
    userSign: '把每一件小事做好',
    sex: 2,
    realAuth: 1,
    fullAreaName: '浙江省 杭州市 西湖区',
  })
  register({ phone: samplePhones.person, nickName: '周一鸣', userLogo: picture('avatar-02') })
  register({ phone: samplePhones.applicant, nickName: '陈思远', userLogo: picture('avatar-03') })
}
