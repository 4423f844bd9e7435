const isNothing = (value: unknown) => value == null || value == ''

const typeNames = {
  Boolean: 'boolean',
  Number: 'number',
  String: 'string',
  Function: 'function',
  Array: 'array',
  Date: 'date',
  RegExp: 'regExp',
  Undefined: 'undefined',
  Null: 'null',
  Object: 'object',
}

type Fields = Record<string, unknown>

export const $util = {
  /** Replaces every occurrence, both texts taken as they are. */
  replaceAll: (text: string | null | undefined, search: string, replacement: string) =>
    (text ?? '').replaceAll(search, () => replacement),

  /** A deep copy that keeps classes. */
  clone<Value>(value: Value): Value {
    if (typeof value !== 'object' || value === null) return value
    if (value instanceof Date) return new Date(value) as Value
    const copy = new (value.constructor as new () => Fields)()
    for (const [name, field] of Object.entries(value)) copy[name] = $util.clone(field)
    return copy as Value
  },

  /** The name of a value's built-in class, undefined for rarer ones. */
  judgeType(value: unknown) {
    const className = Object.prototype.toString.call(value).slice(8, -1)
    return typeNames[className as keyof typeof typeNames] as string | undefined
  },

  /** A deep copy of lists and records as plain ones, inherited fields included; dates and the like are shared. */
  deepClone<Value>(value: Value): Value {
    if (Array.isArray(value)) return value.map($util.deepClone) as Value
    if ($util.judgeType(value) !== 'object') return value
    const copy: Fields = {}
    for (const name in value) copy[name] = $util.deepClone(value[name])
    return copy as Value
  },

  /** Lays the source's fields over the target's, which it changes and returns. */
  mergeJson<Target extends object>(target: Target, source: unknown): Target {
    if (isNothing(source) || source === 'undefined') return target
    for (const name in source as Fields) (target as Fields)[name] = (source as Fields)[name]
    return target
  },

  /** True also for 0, false and an empty list. */
  checkEmpty: isNothing,

  /** Every combination of one value from each list. The values of a single list stay bare. */
  calcDescartes<Value>(lists: Value[][]) {
    const [first = [], ...others] = lists
    return others.reduce<(Value | Value[])[]>(
      (combinations, list) =>
        combinations.flatMap((before) =>
          list.map((value) => (Array.isArray(before) ? [...before, value] : [before, value])),
        ),
      first,
    )
  },

  /** Fills the fields that the target has from the source, and adds none. */
  copyObj<Target extends object>(target: Target, source: object): Target {
    for (const [name, value] of Object.entries(source)) {
      if (Object.hasOwn(target, name)) (target as Fields)[name] = value
    }
    return target
  },
}
