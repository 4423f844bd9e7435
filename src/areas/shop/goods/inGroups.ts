interface Spec {
  specName: string
  specValues: readonly { specValue: string }[]
}

/** The kinds of some goods by the first of their specs, each named by its other values. */
export function inGroups<Sku extends { skuAttrs: string[] }>(
  [first, ...others]: readonly Spec[],
  skus: readonly Sku[],
) {
  const named = skus.map((sku) => {
    const values = others.map(({ specName }, place) => `${specName}:${sku.skuAttrs[place + 1]}`)
    return { ...sku, name: values.join(' ') || sku.skuAttrs[0]! }
  })
  return (first?.specValues ?? []).map(({ specValue }) => ({
    specName: first!.specName,
    specValue,
    skus: named.filter(({ skuAttrs }) => skuAttrs[0] === specValue),
  }))
}
