import { digits, newNo } from '../random'
import { register } from '../records/account/account'
import { addEmployee, type Employee } from '../records/organisation/employee'
import { addOrganisation, business, isOpen, type Organisation } from '../records/organisation/organisation'
import { openShop } from '../records/trade/shop'

/** Makes an organisation with every business open and a new person in each role. */
export function newOrganisation(fields: Partial<Organisation> = {}) {
  const orgShortName = `青山${digits(8)}`
  const organisation = addOrganisation({
    orgCode: newNo(),
    orgName: `${orgShortName}有限公司`,
    orgShortName,
    openBusinesses: Object.values(business),
    ...fields,
  })
  const { orgCode } = organisation

  function hire(employeeName: string, role: Partial<Employee> = {}) {
    const phone = `17${digits(9)}`
    const { userAccountNo } = register({ phone, nickName: employeeName, realAuth: 1 })
    return { phone, ...addEmployee({ orgCode, userAccountNo, employeeName, ...role }) }
  }
  const shopManager = hire('方圆', { shopManager: 1 })
  const { shopCode } = isOpen(organisation, business.shop)
    ? openShop(orgCode, { serviceStaff: [shopManager.orgEmployeeNo] })
    : organisation
  return {
    ...organisation,
    shopCode,
    shopManager,
    mainManager: hire('梁宏', { mainManager: 1 }),
    subManager: hire('许静', { subManager: 1 }),
    supplyManager: hire('顾明', { supplyManager: 1 }),
    purchaseManager: hire('秦月', { purchaseManager: 1 }),
    stockManager: hire('罗石', { stockManager: 1 }),
    quickManager: hire('唐捷', { quickManager: 1 }),
    /** Without any right. */
    employee: hire('叶青'),
  }
}
