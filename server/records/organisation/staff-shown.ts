import { frontDesk } from '@rules/businesses'
import { tellChange } from '../../reach'
import { readersOf } from '../../readers'
import { employees } from './employee'
import { worksIn } from './employee-business'
import { tellTeams } from './team'

/**
 * Somebody is called otherwise, works no more, or does again: who is in a department with them sees that, and who looks at
 * the front desk.
 */
export function staffShownAnew(orgEmployeeNo: string) {
  const employee = employees.get(orgEmployeeNo)!
  tellTeams(orgEmployeeNo)
  if (worksIn(employee, frontDesk))
    tellChange('organisation', employee.orgCode, readersOf('organisation', employee.orgCode))
}
