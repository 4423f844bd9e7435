import { isManager, type Employee } from './employee'

const roles = [
  { paths: /^mgr\/shop\//, role: 'shopManager' },
  { paths: /^mgr\/(quick-trade|quickTrade)\//, role: 'quickManager' },
  { paths: /^mgr\/purchase\//, role: 'purchaseManager' },
  { paths: /^mgr\/supply\//, role: 'supplyManager' },
] as const

/** Whether an employee may make a `mgr/` call: managers all of them, others those of their business. */
export const mayManage = (employee: Readonly<Employee>, path: string) =>
  isManager(employee) || roles.some(({ paths, role }) => paths.test(path) && employee[role] === 1)
