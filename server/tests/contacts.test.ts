import { afterAll, expect, test, vi } from 'vitest'
import { samplePhones } from '../seed/phones'
import { newOrganisation } from './test-organisation'
import { startServer } from './testing'

vi.spyOn(console, 'log').mockImplementation(() => {})

const server = await startServer()
afterAll(() => server.app.close())

test('people are found by name among the friends and colleagues of each identity, and nobody else', async () => {
  const search = async (phone: string, keyword: string) => {
    const { data } = await server.call('friends/searchPerson', { keyword }, { token: server.signIn(phone) })
    return data.map(({ myIdentyType, targetIdentyType, targetName, bizRelation: { canChat } }) => [
      ...[myIdentyType, targetIdentyType],
      ...[targetName, canChat],
    ])
  }
  const { employee, mainManager } = newOrganisation()
  expect(await search(employee.phone, '梁')).toEqual([[2, 2, '梁宏', true]])
  expect(await search(mainManager.phone, '梁')).toEqual([])
  expect(await search(employee.phone, ' ')).toEqual([])

  expect(await search(samplePhones.person, '佳怡')).toEqual([[1, 1, '何佳怡', true]])
  expect(await search(samplePhones.person, '吴海川')).toEqual([])
})
