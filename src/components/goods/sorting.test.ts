import { expect, test } from 'vitest'
import { sortedAfter } from './sorting'

test.each([
  ['a single way stays', { codes: [7] }, [undefined, 7, 7]],
  ['two ways take turns', { codes: [5, 6] }, [1, 5, 6, 5]],
  ['a third tap may end it', { codes: [3, 4], ends: true }, [undefined, 3, 4, undefined, 3]],
] as const)('%s', (_, sorting, codes) => {
  for (const [index, code] of codes.slice(0, -1).entries())
    expect(sortedAfter({ label: '', ...sorting }, code)).toBe(codes[index + 1])
})
