import { expect, test } from 'vitest'
import { personName, staffLines, staffTitle } from './names'

const staff = {
  employeeName: '林晓梅',
  outsideState: 0,
  outsideEmployeeName: '林经理',
  outsideJobName: '店长',
}

test.for([
  ['by the real name', {}, '林晓梅', ''],
  ['by the outside name', { outsideState: 1 }, '林经理', '店长'],
  ['by a private name', { noteName: '小林' }, '小林', '林晓梅'],
  ['by a private name, then the outside one', { noteName: '小林', outsideState: 1 }, '小林', '林经理·店长'],
  ['without a job', { noteName: '小林', outsideState: 1, outsideJobName: '' }, '小林', '林经理'],
  [
    'by the real name where no outside one is set',
    { outsideState: 1, outsideEmployeeName: '' },
    '林晓梅',
    '',
  ],
] as const)('staff are named %s', ([, fields, name, note]) => {
  expect(staffLines({ noteName: '', ...staff, ...fields })).toEqual({ name, note })
})

test('name and job stand in one line with any joint', () => {
  expect(staffTitle({ ...staff, outsideState: 1 }, ' • ')).toBe('林经理 • 店长')
})

test.for([
  [{ noteName: '小周', customerNoteName: '周老板' }, '小周'],
  [{ noteName: '', customerNoteName: '周老板' }, '周老板'],
  [{}, '阿周'],
  [undefined, '阿周'],
] as const)('a person with the notes %o is called %s', ([notes, name]) => {
  expect(personName({ nickName: '阿周' }, notes)).toBe(name)
})
