import type { IdentityType } from '@contract/account'

/** An employee as people outside the organisation may know them. */
interface Staff {
  employeeName: string
  /** 1 for who is shown to others under the outside name and job. */
  outsideState: number
  outsideEmployeeName: string
  outsideJobName: string
}

const isOutside = ({ outsideState, outsideEmployeeName }: Partial<Staff>) =>
  outsideState === 1 && !!outsideEmployeeName

export const staffName = (staff: Partial<Staff>) =>
  (isOutside(staff) ? staff.outsideEmployeeName : staff.employeeName) ?? ''

/** The name, with the job of who is shown under an outside one. */
export const staffTitle = (staff: Partial<Staff>, joint = '·') =>
  [staffName(staff), isOutside(staff) && staff.outsideJobName].filter(Boolean).join(joint)

/** The two lines of an employee of another organisation; the viewer's own name for them comes first. */
export const staffLines = (staff: Staff & { noteName: string }) =>
  staff.noteName
    ? { name: staff.noteName, note: staffTitle(staff) }
    : { name: staffName(staff), note: isOutside(staff) ? staff.outsideJobName : '' }

/** A colleague is called by the real name. */
export const colleagueName = ({ noteName, employeeName }: { noteName: string; employeeName: string }) =>
  noteName || employeeName

/** The viewer's own name for a person comes before that of the viewer's organisation. */
export const personName = (
  { nickName }: { nickName?: string },
  given: { noteName?: string; customerNoteName?: string } = {},
) => given.noteName || given.customerNoteName || nickName

/** Someone who chats, with the organisation of an employee. */
interface ChatSide {
  accountType?: IdentityType
  employeeProfile?: { orgShortName?: string } | null
}

/** The organisation for which somebody chats; empty for a person. */
export const chatOrganisation = ({ accountType, employeeProfile }: ChatSide) =>
  (accountType === 2 && employeeProfile?.orgShortName) || ''

/** How people are called in chats: employees with their organisation. */
export const chatName = (name: string | undefined, side: ChatSide) =>
  [name, chatOrganisation(side)].filter(Boolean).join('•')
