import type { UploadImageItem } from '@contract/pictures'
import { extensionOf } from '@/platform/files/paths'

const nameOf = (containerId: string) => `${containerId}_image_${Math.floor(Math.random() * 10_000_000)}`

export const existingPicture = (picture: Partial<UploadImageItem>): UploadImageItem => ({
  resourceId: '',
  path: '',
  type: 'normal',
  name: '',
  rank: 0,
  ...picture,
})

export const isShown = ({ type }: UploadImageItem) => type !== 'delete'

/** A list with new pictures from files on the phone. Where only one fits, the first of them replaces the shown one. */
export function addPictures(
  list: UploadImageItem[],
  paths: string[],
  { containerId, single }: { containerId: string; single: boolean },
) {
  const added = paths.map((path, index): UploadImageItem => ({
    resourceId: '',
    path,
    uri: path,
    type: 'add',
    name: nameOf(containerId),
    rank: list.length + index,
  }))
  const replaced = single ? list.findIndex(isShown) : -1
  return { added, list: replaced < 0 ? [...list, ...added] : list.with(replaced, added[0]!) }
}

/** A picture that the server has stays in the list as "delete", so that the server learns of it. */
export function removePicture(list: UploadImageItem[], index: number) {
  const picture = list[index]!
  const removed: UploadImageItem = picture.type === 'normal' ? { ...picture, type: 'delete' } : picture
  return { removed, list: removed === picture ? list.toSpliced(index, 1) : list.with(index, removed) }
}

/** Two pictures change places; those between them stay. */
export function swapPictures(list: UploadImageItem[], one: number, other: number) {
  return list.with(one, { ...list[other]!, rank: one }).with(other, { ...list[one]!, rank: other })
}

interface PickRules {
  /** File name endings in lower case. */
  fileTypes: string[]
  /** In MB; 0 means any size. */
  maxSize: number
}

/** What is wrong with the first picked file that does not pass, in the words shown to the person. */
export function pickFault(files: { path: string; size: number }[], { fileTypes, maxSize }: PickRules) {
  for (const [index, { path, size }] of files.entries()) {
    const which = files.length > 1 ? `第${index + 1}个文件` : ''
    if (!fileTypes.includes(extensionOf(path))) return `${which || '文件'}格式不正确!`
    if (maxSize && size > Math.trunc(maxSize) * 1024 * 1024)
      return which ? `${which}太大,请上传${maxSize}M以内的文件!` : `请上传${maxSize}M以内的文件`
  }
}
