const files = import.meta.glob<string>('../server/seed/pictures/goods-*', {
  eager: true,
  import: 'default',
  query: '?no-inline',
})
export const picture = (name: string) =>
  Object.entries(files).findLast(([file]) => file.includes(`/goods-${name}.`))?.[1] ?? ''
