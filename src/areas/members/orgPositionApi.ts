import { changeOf } from '@/shell/changes'
import { read } from '@/shell/http'

const change = changeOf('member')

/** The positions of an organisation, in its own order. */
export const orgPositionApi = {
  getOrgStructure: (orgCode: string) => read('mgr/org/org-employee/getOrgStructure', {}, { orgCode }),
  addOrgPosition: (orgCode: string, positionName: string) =>
    change('mgr/org/org-position/addOrgPosition', { positionName }, { orgCode }),
  updateOrgPosName: (orgCode: string, orgPosId: string, posName: string) =>
    change('mgr/org/org-position/updateOrgPosName', { orgPosId, posName }, { orgCode }),
  deleteOrgPos: (orgCode: string, orgPosId: string) =>
    change('mgr/org/org-position/deleteOrgPos', { orgPosId }, { orgCode }),
  moveUpOrgPos: (orgCode: string, orgPositionId: string) =>
    change('mgr/org/org-position/moveUpOrgPos', { orgPositionId }, { orgCode }),
  moveDownOrgPos: (orgCode: string, orgPositionId: string) =>
    change('mgr/org/org-position/moveDownOrgPos', { orgPositionId }, { orgCode }),

  queryOrgPosWithEmp: (orgCode: string, orgEmployeeNo: string) =>
    read('mgr/org/org-position/queryOrgPosWithEmp', { orgEmployeeNo }, { orgCode }),
  updateEmpOrgPos: (orgCode: string, orgEmployeeNo: string, orgPosId: string) =>
    change('mgr/org/org-position/updateEmpOrgPos', { orgEmployeeNo, orgPosId }, { orgCode }),
  deleteEmpOrgPos: (orgCode: string, orgEmployeeNo: string) =>
    change('mgr/org/org-position/deleteEmpOrgPos', { orgEmployeeNo }, { orgCode }),
}
