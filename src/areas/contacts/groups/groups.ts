/** What the group of all who are in no other is called: 1 among a person's friends, 3 among an employee's. */
export const defaultGroupName = (groupType: 1 | 3) => (groupType === 1 ? '私人' : '业务名单')
