import type { Flag } from '@contract/calls'

/** How those who may answer buyers are told apart. */
export const serviceTitle = ({ mainManager, subManager }: { mainManager: Flag; subManager: Flag }) =>
  mainManager === 1 || subManager === 1 ? '管理员' : '员工'
