import { frontDesk } from '@rules/businesses'
import { newNo } from '../random'
import { realAuths } from '../records/account/real-auth'
import { businessAuths } from '../records/organisation/business-auth'
import { addEmployee } from '../records/organisation/employee'
import { orgAddresses } from '../records/organisation/org-address'
import { addBank } from '../records/organisation/org-bank'
import { addOrganisation, business } from '../records/organisation/organisation'
import { addPosition } from '../records/organisation/position'
import { addTeam, addToTeam } from '../records/organisation/team'
import { picture, type People } from './people'

/** A tea company with every business open, a trading company that has just begun, and a bank. */
export function seedOrganisations(people: People) {
  const tea = addOrganisation({
    orgCode: '330100100001',
    orgName: '杭州青禾茶业有限公司',
    orgShortName: '青禾茶业',
    orgLogo: picture('org-02'),
    openBusinesses: Object.values(business),
    showQuickPlan: 1,
    professionId: '0102',
    professionName: '批发零售-茶叶酒水',
    personnelValue: '10-50人',
    mergerName: '浙江省-杭州市-西湖区',
    orgAddress: '龙井路88号',
    cityAreaId: '330100',
    orgDesc: '自有茶园三百亩，专注龙井与白茶二十年。',
  })
  const trade = addOrganisation({
    orgCode: '330200100002',
    orgName: '宁波海川贸易有限公司',
    orgShortName: '海川贸易',
    orgLogo: picture('org-01'),
    openBusinesses: [business.purchase],
    professionId: '0108',
    professionName: '批发零售-其他批发零售',
    personnelValue: '1-10人',
    mergerName: '浙江省-宁波市-鄞州区',
    orgAddress: '江东北路15号',
    cityAreaId: '330200',
    // What is left of the panel of its staff fits into one row.
    hiddenMenus: [
      '/pages/mgr/org/org-team/org-team',
      '/pages/open/activity/activity-list',
      '/pages/open/qrcode/org-qrcode',
      '/pages/open/org/reception/org-reception',
    ],
  })
  const bank = addOrganisation({
    orgCode: '330100100003',
    orgName: '兴业银行杭州分行',
    orgShortName: '兴业银行',
    orgLogo: picture('org-04'),
    professionId: '0704',
    professionName: '商务服务-金融保险',
    mergerName: '浙江省-杭州市-上城区',
    cityAreaId: '330100',
    bank: true,
  })

  for (const [{ orgCode, orgName }, orgLicenseCode, { userAccountNo }] of [
    [tea, '91330106MA2SAMPL3X', people.lin],
    [trade, '91330212MA2SAMPL4X', people.wu],
    [bank, '91330102MA2SAMPL5X', people.sun],
  ] as const) {
    const { truename: legalPersonName, idCardNo: legalPersonCardNo } = realAuths.get(userAccountNo)!
    const legalPerson = { legalPersonName, legalPersonCardNo }
    businessAuths.add({ orgCode, orgName, orgLicenseCode, ...legalPerson, createTime: '2025-03-12 10:30' })
  }
  addBank(tea.orgCode, {
    openBankName: '兴业银行',
    subbranchName: '杭州西湖支行',
    bankAccountName: tea.orgName,
    bankAccountNo: '6229080000000000001',
  })
  const receiver = { bankBizType: 2, openBankName: '', bankAccountName: '林晓梅', subbranchName: '青禾茶业' }
  addBank(tea.orgCode, { ...receiver, bankCardType: 2, bankAccountNo: 'tea@vemo.example' })
  addBank(tea.orgCode, { ...receiver, bankCardType: 3, bankAccountNo: 'qinghe_tea' })
  orgAddresses.add({
    orgAddressId: newNo(),
    orgCode: tea.orgCode,
    defaultSend: 1,
    defaultRefund: 1,
    linkerName: '赵敏',
    mobilePhone: '13800000006',
    areaId: '330106008',
    address: '龙井路88号茶叶仓库',
  })

  const join = (
    { orgCode }: { orgCode: string },
    { userAccountNo, userLogo }: People['lin'],
    employeeName: string,
    jobName: string,
    roles: Partial<Parameters<typeof addEmployee>[0]> = {},
  ) => addEmployee({ orgCode, userAccountNo, employeeName, employeeLogo: userLogo, jobName, ...roles })

  const [manager, deputy, keeper] = ['总经理', '副总经理', '店长'].map((name) =>
    addPosition(tea.orgCode, name),
  )
  const holder = (position: typeof manager) => ({ orgPositionId: position!.orgPositionId })

  const joined = {
    tea,
    linAtTea: join(tea, people.lin, '林晓梅', '总经理', {
      ...holder(manager),
      mainManager: 1,
      outsideState: 1,
      outsideEmployeeName: '林经理',
      outsideJobName: '业务负责人',
    }),
    linAtTrade: join(trade, people.lin, '林晓梅', '茶叶顾问'),
    wangAtTea: join(tea, people.wang, '王建国', '副总经理', { ...holder(deputy), subManager: 1 }),
    liAtTea: join(tea, people.li, '李婷', '店长', {
      ...holder(keeper),
      shopManager: 1,
      bizTypes: [frontDesk],
    }),
    zhaoAtTea: join(tea, people.zhao, '赵敏', '采购主管', {
      jobType: 2,
      purchaseManager: 1,
      supplyManager: 1,
      quickManager: 1,
    }),
    zhengAtTea: join(tea, people.zheng, '郑国强', '店长', { ...holder(keeper), state: -2 }),
    wuAtTrade: join(trade, people.wu, '吴海川', '总经理', { mainManager: 1 }),
    sunAtBank: join(bank, people.sun, '孙悦', '客户经理', {
      mainManager: 1,
      mobilePhone: '13900000008',
      bizTypes: [frontDesk],
    }),
  }
  const team = addTeam(tea.orgCode, '门店部')
  addToTeam(team, [joined.liAtTea.orgEmployeeNo], 1)
  addToTeam(team, [joined.zhaoAtTea.orgEmployeeNo])
  return joined
}

export type Organisations = ReturnType<typeof seedOrganisations>
