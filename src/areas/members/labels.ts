import type { Flag } from '@contract/calls'

export const roleOf = ({ mainManager, subManager }: { mainManager: Flag; subManager: Flag }) =>
  mainManager === 1 ? '主管理员' : subManager === 1 ? '子管理员' : ''

export const stateOf = (state: number) => (state === 1 ? '在职' : '停职')
