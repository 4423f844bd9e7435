/** The phone numbers of the people to try the app with. */
export const samplePhones = {
  /** 林晓梅: main manager of a tea company with every business open, plain employee of a trading company. */
  manager: '13800000001',
  /** 周一鸣: belongs to no organisation. */
  person: '13800000002',
  /** 陈思远: applied for two organisations; one is under review, one was returned. */
  applicant: '13800000003',
  /** 王建国: sub manager of the tea company. */
  subManager: '13800000004',
  /** 李婷: runs the tea company's shop. */
  shopManager: '13800000005',
  /** 赵敏: buys and sells for the tea company. */
  trader: '13800000006',
  /** 吴海川: main manager of the trading company, which only buys so far. */
  otherManager: '13800000007',
  /** 孙悦: main manager of the bank that hands out collecting codes. */
  banker: '13800000008',
  /** Vemo客服: answers for the platform. */
  customerService: '13800000100',
}
