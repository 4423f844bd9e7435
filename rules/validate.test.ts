import { expect, test } from 'vitest'
import { $validate } from './validate'

type Check = Exclude<keyof typeof $validate, 'checkDoublePrice'>

const cases: Record<Check, { yes: unknown[]; no: unknown[] }> = {
  isEmpty: {
    yes: [undefined, null, '', '  ', 'undefined', 'null', ' NULL ', []],
    no: [0, '0', false, 'nullable', 'Undefined', [1], {}],
  },
  isTelephone: {
    yes: ['22345678', '010-62345678', '0755-2234567', '010-62345678-8001', '223456782345678'],
    no: ['010-12345678', '10-62345678', '010-62345678-80011', '623456', '010 62345678'],
  },
  isMobilePhone: {
    yes: ['13800138000', 13800138000, '(010)13800138000', '010-13800138000', '13800138000123'],
    no: ['23800138000', '1380013800', ' 13800138000', ''],
  },
  isEmail: {
    yes: ['li.lei@vemo.com.cn', 'a-b_c@x-1.cn', 'a@b.c'],
    no: ['li..lei@vemo.cn', 'li@vemo', '@vemo.cn', 'li@ve_mo.cn', 'li@vemo.cn ', '李@vemo.cn'],
  },
  isChines: { yes: ['韩梅梅', '一龥'], no: ['韩 梅梅', '韩a', '。', ''] },
  isCardNo: {
    yes: ['110105491231002', '110105194912310021', '110105194900000021'],
    no: [
      '11010519491231002X',
      '1101054912310021',
      '11010519491231002',
      '110105194913310021',
      '110105194912320021',
      '010105194912310021',
      '110105094912310021',
    ],
  },
  checkTime: { yes: ['00:00:00', '24:59:59'], no: ['25:00:00', '12:60:00', '12:00', '1:00:00'] },
  checkLetOrNum: { yes: ['_a1', 'Abc'], no: ['1a', 'a-b', '', null, undefined] },
  checkNumber: { yes: ['1', 10, '200'], no: ['0', '01', '1.0', '-1', ''] },
  checkIntAndFloat: { yes: ['0', '007', 1.25, '1.250'], no: ['1.', '.5', '-1', '1.2.3'] },
  checkFloat: { yes: ['12.', '12.5', '125', '0'], no: ['12.55', '.5', '12..', ''] },
  checkNumberZero: { yes: [0, '0', '10'], no: ['01', '00', '1.0', '-1', ''] },
  checkSpace: { yes: ['a b', ' ', 'a\n', '\u3000'], no: ['ab', ''] },
  checkJsonStr: {
    yes: ['{}', '[1]', ' {"a":null} '],
    no: ['1', '"a"', 'null', 'true', '{a:1}', '', {}, null],
  },
}

const rows = Object.entries(cases).flatMap(([check, { yes, no }]) => [
  ...yes.map((value) => [check as Check, value, true] as const),
  ...no.map((value) => [check as Check, value, false] as const),
])

test.each(rows)('%s of %j is %s', (check, value, expected) => expect($validate[check](value)).toBe(expected))

test.each([
  // value, zero allowed, zero refused
  ['0', true, false],
  [0, true, false],
  ['0.0', true, false],
  ['0.00', true, false],
  ['0.000', false, false],
  ['', false, false],
  [undefined, false, false],
  ['0.5', true, true],
  [0.05, true, true],
  ['0.555', false, false],
  ['00.5', false, false],
  ['1.', true, true],
  ['12345678901.25', true, true],
  ['123456789012.5', false, false],
  ['1234567890123', true, true],
  ['12345678901234', false, false],
  [-1, false, false],
  ['1,5', false, false],
  ['1e3', false, false],
])('%j is a price: %s, above zero: %s', (value, allowed, refused) => {
  expect($validate.checkDoublePrice(value)).toBe(allowed)
  expect($validate.checkDoublePrice(value, true)).toBe(refused)
})
