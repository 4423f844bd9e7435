import type { RelationStaff, StaffChange, StaffChoice } from '@contract/customers'
import { staffName } from '@rules/names'
import { pick } from '@rules/pick'
import { listIn } from '../../texts'
import type { Identity } from '../identity/identity'
import { noteNameOf } from '../identity/note-name'
import { employees, membersOf, workingMember } from '../organisation/employee'
import { providerContactsOf, type Service } from './customer'

/** An employee on either side of a relation, as an identity sees them. */
function staffRow(orgEmployeeNo: string, viewer: Identity, service: Service): RelationStaff {
  const employee = employees.get(orgEmployeeNo)!
  const flag = (isSo: boolean) => (isSo ? 1 : 0)
  return {
    ...pick(employee, 'orgEmployeeNo', 'employeeLogo'),
    employeeName: viewer.orgCode === employee.orgCode ? employee.employeeName : staffName(employee),
    ...pick(employee, 'outsideState', 'outsideEmployeeName', 'outsideJobName'),
    noteName: noteNameOf(viewer, { identyCode: orgEmployeeNo }),
    state: employee.state === 1 ? 1 : -2,
    customerManager: flag(service.manager === orgEmployeeNo),
    customerWaiter: flag(service.waiters.includes(orgEmployeeNo)),
    serviceWaiter: flag(service.buyers.includes(orgEmployeeNo)),
  }
}

const rows = (codes: string[], viewer: Identity, service: Service) =>
  codes.map((code) => staffRow(code, viewer, service))

/** Those who serve the customer, the one who looks after it first. */
export const waitersOf = (viewer: Identity, service: Service) =>
  rows([service.manager, ...service.waiters], viewer, service)

/** The same as the customer sees them, with who stands in for somebody gone. */
export const contactsFor = (viewer: Identity, service: Service) =>
  rows(providerContactsOf(service), viewer, service)

/** The customer organisation's employees who deal with the provider. */
export const buyersOf = (viewer: Identity, service: Service) => rows(service.buyers, viewer, service)

/** Everybody of the viewer's organisation who can have a part in the relation, and who has one. */
export const staffChoice = (
  viewer: Identity,
  service: Service,
  serviceEmpList: RelationStaff[],
): StaffChoice => ({
  employeeList: rows(
    membersOf(viewer.orgCode)
      .filter(({ state }) => state === 1)
      .map(({ orgEmployeeNo }) => orgEmployeeNo),
    viewer,
    service,
  ),
  serviceEmpList,
})

/** The staff after the changes of a list, in which only members of the organisation are added. */
export function changedStaff(orgCode: string, codes: string[], orgEmployeeJson: string) {
  const staff = new Set(codes)
  for (const { type, orgEmployeeNo } of listIn<StaffChange>(orgEmployeeJson))
    if (type === 'add') staff.add(workingMember(orgCode, String(orgEmployeeNo)).orgEmployeeNo)
    else staff.delete(String(orgEmployeeNo))
  return [...staff]
}
