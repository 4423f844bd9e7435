import { expect, test } from 'vitest'
import { isIdCard } from './id-card'

test.each([
  ['11010519491231002X', true, 'check digit X'],
  ['11010519491231002x', true, 'small x'],
  ['440524188001010014', true, 'a digit'],
  ['110105194912310021', false, 'wrong check digit'],
  ['110105491231002', false, 'the old short form'],
  ['110105194902300020', false, '30 February, check digit right'],
  ['990105194912310023', false, 'no such region, check digit right'],
  ['1101051949123100X2', false, 'X too early'],
  ['11010519491231002X ', false, 'a blank behind'],
  ['', false, 'nothing'],
])('%s: %s (%s)', (text, expected) => expect(isIdCard(text)).toBe(expected))
