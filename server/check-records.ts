// Looks through a whole file of records, which nobody changes meanwhile: ends with SQLite's sign of damage, or with 0.
import { pathToFileURL } from 'node:url'
import { DatabaseSync } from '@photostructure/sqlite'
import { damaged, faultIn } from './database'

try {
  const file = pathToFileURL(process.argv[2]!)
  file.search = 'immutable=1'
  process.exitCode = faultIn(new DatabaseSync(file.href, { readOnly: true })) ? damaged[0] : 0
} catch (error) {
  process.exitCode = (error as { errcode?: number }).errcode ?? 1
}
