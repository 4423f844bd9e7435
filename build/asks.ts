import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import type ts from 'typescript'
import type { Plugin } from 'vite'

type Schema = Record<string, unknown>

/** Reads the type `Calls` of a contract: by each call's path, the JSON schema of what may be asked. */
export async function askSchemas(contract: string) {
  const { default: ts } = await import('typescript')
  const program = ts.createProgram([contract], { lib: ['lib.es5.d.ts'], types: [], strict: true })
  const checker = program.getTypeChecker()
  const module = checker.getSymbolAtLocation(program.getSourceFile(contract)!)!
  const calls = checker.getDeclaredTypeOfSymbol(checker.tryGetMemberInModuleExports('Calls', module)!)
  const fieldsOf = (type: ts.Type) =>
    checker.getPropertiesOfType(type).map((field) => ({
      name: field.name,
      type: checker.getTypeOfSymbol(field),
      required: !(field.flags & ts.SymbolFlags.Optional),
    }))

  function schemaOf(ask: ts.Type) {
    // Objects stand in a list, since one may hold others of its kind.
    const objects: ts.Type[] = []
    const definitions: Schema = {}

    function object(type: ts.Type, keepUnknown: boolean) {
      const others = checker.getIndexTypeOfType(type, ts.IndexKind.String)
      const fields = fieldsOf(type)
      return {
        type: 'object',
        properties: Object.fromEntries(fields.map(({ name, type }) => [name, schema(type, keepUnknown)])),
        required: fields.filter(({ required }) => required).map(({ name }) => name),
        additionalProperties: others ? schema(others, keepUnknown) : keepUnknown,
      }
    }

    function schema(type: ts.Type, keepUnknown = false): Schema {
      const is = (flags: ts.TypeFlags) => !!(type.flags & flags)
      if (is(ts.TypeFlags.Any | ts.TypeFlags.Unknown)) return {}
      if (is(ts.TypeFlags.String)) return { type: 'string' }
      if (is(ts.TypeFlags.Number)) return { type: 'number' }
      if (is(ts.TypeFlags.Boolean)) return { type: 'boolean' }
      if (is(ts.TypeFlags.Null)) return { type: 'null' }
      if (is(ts.TypeFlags.BooleanLiteral)) return { const: checker.typeToString(type) === 'true' }
      if (type.isStringLiteral() || type.isNumberLiteral()) return { const: type.value }
      if (type.isUnion()) {
        const types = type.types.filter((one) => !(one.flags & ts.TypeFlags.Undefined))
        if (types.length === 1) return schema(types[0]!, keepUnknown)
        // What one of the types does not know may belong to the next.
        return { anyOf: types.map((one) => schema(one, true)) }
      }
      if (checker.isArrayType(type)) {
        const [entry] = checker.getTypeArguments(type as ts.TypeReference)
        return { type: 'array', items: schema(entry!, keepUnknown) }
      }
      if (!is(ts.TypeFlags.Object | ts.TypeFlags.Intersection) || type.getCallSignatures().length)
        throw new Error(`JSON cannot hold what a call asks for: ${checker.typeToString(type)}`)
      if (!objects.includes(type)) objects.push(type)
      const name = `${objects.indexOf(type)}${keepUnknown ? '+' : ''}`
      if (!definitions[name]) {
        definitions[name] = {}
        definitions[name] = object(type, keepUnknown)
      }
      return { $ref: `#/definitions/${name}` }
    }
    return { ...schema(ask), definitions }
  }

  const asked = (call: ts.Type) => fieldsOf(call).find(({ name }) => name === 'ask')!.type
  return Object.fromEntries(fieldsOf(calls).map(({ name, type }) => [name, schemaOf(asked(type))]))
}

const kept = 'dist/asks.json'

/** Keeps these schemas for the server, and makes them anew when the contract has changed. */
export const asks = (): Plugin => ({
  name: 'asks',
  async configResolved() {
    const hash = createHash('sha256').update(readFileSync('build/asks.ts'))
    for (const file of readdirSync('contract', { recursive: true, encoding: 'utf8' }))
      if (file.endsWith('.ts')) hash.update(readFileSync(`contract/${file}`))
    const version = hash.digest('hex')
    if (existsSync(kept) && JSON.parse(readFileSync(kept, 'utf8')).version === version) return
    const schemas = await askSchemas('contract/index.ts')
    mkdirSync(path.dirname(kept), { recursive: true })
    writeFileSync(kept, JSON.stringify({ version, schemas }))
  },
})
