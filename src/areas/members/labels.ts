import type { Flag } from '@contract/calls'

export const roleOf = ({ mainManager, subManager }: { mainManager: Flag; subManager: Flag }) =>
  mainManager === 1 ? '主管理员' : subManager === 1 ? '子管理员' : ''

export const stateOf = (state: number) => (state === 1 ? '在职' : '停职')

/** A member in the title bar. */
export const memberHead = (member?: { employeeName: string; employeeLogo: string }) => ({
  identityName: member?.employeeName ?? '',
  identityLogo: member?.employeeLogo ?? '',
  orgName: '',
})
