import { changeOf } from '@/shell/changes'
import { read } from '@/shell/http'

const change = changeOf('member')

const getOrgTeam = (orgCode: string, orgTeamId: string) =>
  read('emp/team/getOrgTeam', { orgTeamId }, { orgCode })
const listTeamEmployee = (orgCode: string, orgTeamId: string) =>
  read('emp/team/listOrgTeamEmployee', { orgTeamId }, { orgCode })

/** The departments of an organisation, as its managers keep them. */
export const orgTeamApi = {
  getOrgTeam,
  listTeamEmployee,
  getOrgStructure: (orgCode: string) => read('mgr/org/org-team/getOrgTeams', {}, { orgCode }),
  addTeam: (orgCode: string, teamName: string) =>
    change('mgr/org/org-team/addOrgTeam', { teamName }, { orgCode }),
  editTeamName: (orgCode: string, orgTeamId: string, teamName: string) =>
    change('mgr/org/org-team/editTeamName', { orgTeamId, teamName }, { orgCode }),
  deleteTeam: (orgCode: string, orgTeamId: string) =>
    change('mgr/org/org-team/deleteTeam', { orgTeamId }, { orgCode }),
  setManager: (orgCode: string, orgTeamEmployeeId: string) =>
    change('mgr/org/org-team/setManager', { orgTeamEmployeeId }, { orgCode }),
  cancelManager: (orgCode: string, orgTeamEmployeeId: string) =>
    change('mgr/org/org-team/cancelManager', { orgTeamEmployeeId }, { orgCode }),
  listOrgEmployeeOutOfTeam: (orgCode: string, orgTeamId: string) =>
    read('mgr/org/org-team-employee/listOrgEmployeeOutOfTeam', { orgTeamId }, { orgCode }),
  addTeamMember: (orgCode: string, orgTeamId: string, orgEmployeeCodes: string[]) =>
    change('mgr/org/org-team-employee/addTeamMember', { orgTeamId, orgEmployeeCodes }, { orgCode }),
  deleteTeamMember: (orgCode: string, orgTeamEmployeeId: string) =>
    change('mgr/org/org-team-employee/deleteTeamMember', { orgTeamEmployeeId }, { orgCode }),
}

/** The departments of an employee. */
export const empTeamApi = {
  getOrgTeam,
  listTeamEmployee,
  listMyTeams: (orgCode: string) => read('emp/team/listMyTeams', {}, { orgCode }),
}
