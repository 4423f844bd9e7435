import { newNo } from '../random'
import { applyAsFriend } from '../records/friends-apply'
import { askToJoin } from '../records/employee-apply'
import { befriend } from '../records/friend'
import { asEmployee, personal } from '../records/identity'
import { orgApplies } from '../records/org-apply'
import type { Organisations } from './organisations'
import type { People } from './people'

/** Who knows whom, and who waits for an answer. */
export function seedRelations(people: People, orgs: Organisations) {
  for (const friend of [people.zhou, people.chen, people.he, people.wu, people.ma])
    befriend(personal(people.lin), personal(friend))
  befriend(personal(people.zhou), personal(people.he))
  for (const colleague of [orgs.wangAtTea, orgs.liAtTea, orgs.zhaoAtTea])
    befriend(asEmployee(orgs.linAtTea), asEmployee(colleague))
  befriend(asEmployee(orgs.linAtTea), asEmployee(orgs.wuAtTrade))
  befriend(asEmployee(orgs.linAtTrade), asEmployee(orgs.wuAtTrade))

  applyAsFriend(personal(people.zheng), personal(people.lin), '我是郑国强，上周在茶博会上见过面')
  applyAsFriend(asEmployee(orgs.sunAtBank), asEmployee(orgs.linAtTea), '我是惠商银行的孙悦')

  askToJoin(people.ma.userAccountNo, orgs.tea.orgCode)
  askToJoin(people.he.userAccountNo, orgs.tea.orgCode)

  const { userAccountNo } = people.chen
  orgApplies.add({
    orgApplyNo: newNo(),
    userAccountNo,
    orgName: '杭州思远文化传媒有限公司',
    state: 0,
    stateDesc: '审核中',
  })
  orgApplies.add({
    orgApplyNo: newNo(),
    userAccountNo,
    orgName: '杭州晨光广告工作室',
    state: -1,
    stateDesc: '已退回',
  })
}
