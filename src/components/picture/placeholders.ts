const nothing = '/static/icon_nodatas.png'

const placeholders: Record<number, string> = {
  1: '/static/img/head/head-mr.png',
  2: '/static/img/head/shop-logo.png',
  3: '/static/img/head/company-logo.png',
  4: '/static/img/head/goods-temp01.png',
  5: '/static/img/head/phone-contacts-logo.jpg',
  6: '/static/img/head/head-kefu.png',
  7: '/static/img/head/head-yuangong.png',
  100: '/static/bg-tm.png',
}

/** What is shown where a picture is still missing. */
export const placeholderOf = (kind: number) => placeholders[kind] ?? nothing

const folders = [
  'default',
  'userlogo',
  'shoplogo',
  'orglogo',
  'goods/main',
  'contacts',
  'goods/detail',
  'employeelogo',
]

/** The folder in which pictures of a kind are kept. */
export const pictureFolder = (kind: number) => folders[kind] ?? 'default'
