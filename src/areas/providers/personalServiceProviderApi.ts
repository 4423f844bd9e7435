import { change } from '@/shell/http'

export const personalServiceProviderApi = {
  /** Makes an employee's organisation a service provider of the identity, and the employee a contact. */
  addOrgServiceEmpApply: (targetEmpCode: string, orgCode: string) =>
    change('friends/addOrgServiceEmpApply', { targetEmpCode }, { orgCode }),
}
