/** Who runs the platform, as the agreements and the help pages name it. Put in your own company here. */
export const company = {
  name: '示例网络科技（杭州）有限公司',
  shortName: '示例科技',
  address: '浙江省杭州市西湖区示例路1号',
  /** Where the service agreement is signed, which decides on the court. */
  signingPlace: '浙江省杭州市西湖区',
  website: 'www.vemo.example',
  email: 'service@vemo.example',
  hotline: '400-000-0000',
  /** What it costs sellers that the platform takes their money in, in percent. */
  feePercent: '0.6',
}

/** Where buyers transfer money to that the platform keeps until the goods are there. */
export const companyBank = {
  bankName: '示例银行',
  bankSubbranchName: '杭州西湖支行',
  bankAccountName: company.name,
  bankAccountNo: '6222000000000000000',
}
