import type { Ask } from '@contract/index'
import { change, read, type UploadFile } from '@/shell/http'

type Complaint = Ask<'complaint/saveComplaint'>

/** What people tell the platform: complaints about others, and opinions. */
export const complaintApi = {
  getComplaintReason: () => read('complaint/getComplaintReason', {}),
  saveComplaint: (complaint: Complaint, files: UploadFile[], orgCode = '') =>
    change('complaint/saveComplaint', complaint, { files, orgCode }),
}
