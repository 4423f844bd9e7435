import { now } from '../clock'
import { askToJoin } from '../records/applying/employee-apply'
import { addSampleApply } from '../records/applying/org-apply'
import { befriend } from '../records/contacts/friend'
import { applyAsFriend } from '../records/contacts/friends-apply'
import { addGroup } from '../records/contacts/group'
import { asEmployee, personal } from '../records/identity/identity'
import type { Organisations } from './organisations'
import type { People } from './people'

/** Who knows whom, and who waits for an answer. */
export function seedRelations(people: People, orgs: Organisations) {
  const { contactsGroupId } = addGroup(people.lin.userAccountNo, 1, '茶友')
  for (const friend of [people.zhou, people.he])
    befriend(personal(people.lin), personal(friend), contactsGroupId)
  for (const friend of [people.chen, people.wu, people.ma]) befriend(personal(people.lin), personal(friend))
  befriend(personal(people.zhou), personal(people.he))
  for (const colleague of [orgs.wangAtTea, orgs.liAtTea, orgs.zhaoAtTea])
    befriend(asEmployee(orgs.linAtTea), asEmployee(colleague))
  befriend(asEmployee(orgs.linAtTea), asEmployee(orgs.wuAtTrade))
  befriend(asEmployee(orgs.linAtTrade), asEmployee(orgs.wuAtTrade))

  const long = { time: now() - 9 * 24 * 3600, readState: 1 } as const
  applyAsFriend(personal(people.ma), personal(people.lin), '我是马骏，想请教茶叶的事', { ...long, state: 1 })
  applyAsFriend(personal(people.zhao), personal(people.lin), '我是赵敏', long)
  applyAsFriend(personal(people.zheng), personal(people.lin), '我是郑国强，上周在茶博会上见过面')
  applyAsFriend(asEmployee(orgs.sunAtBank), asEmployee(orgs.linAtTea), '我是兴业银行的孙悦')
  applyAsFriend(personal(people.lin), personal(people.li), '我是林晓梅')

  askToJoin(people.ma.userAccountNo, orgs.tea.orgCode)
  askToJoin(people.he.userAccountNo, orgs.tea.orgCode)

  const { userAccountNo } = people.chen
  const inHangzhou = { orgAreaId: '330106', areaName: '浙江省-杭州市-西湖区', orgAddress: '文三路100号' }
  const media = { professionId: '0501', professionName: '文化传媒-广告设计', ...inHangzhou }
  addSampleApply(userAccountNo, {
    ...media,
    orgName: '杭州思远文化传媒有限公司',
    orgShortName: '思远传媒',
    orgLicenseCode: '91330106MA2SAMPL1X',
    refuseReason: '',
  })
  addSampleApply(userAccountNo, {
    ...media,
    orgName: '杭州晨光广告工作室',
    orgShortName: '晨光',
    orgLicenseCode: '92330106MA2SAMPL2X',
    refuseReason: '企业/组织简称与营业执照不符',
  })
}
