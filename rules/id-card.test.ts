import { expect, test } from 'vitest'
import { isIdCard, isLegalName } from './id-card'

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

test.each([
  ['王芳', true],
  ['阿卜杜热合曼买买提艾力', true],
  ['买买提·艾力·阿卜杜', true],
  ['一·二·三·四·五·六', true],
  ['王', false],
  ['一·二·三·四·五·六·七', false],
  ['·王芳', false],
  ['王芳·', false],
  ['买买提··艾力', false],
  ['王 芳', false],
  ['王Fang', false],
])('%s as a name: %s', (text, expected) => expect(isLegalName(text)).toBe(expected))
