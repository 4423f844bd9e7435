import { withQuery } from '@rules/addresses'
import { navigateTo } from '@/platform/pages/stack'

interface CropAsk {
  /** The upload list that takes the pictures. */
  containerId: string
  prox?: number
  proy?: number
  cropFixed?: boolean
}

/** Lets the person crop picked files, one after the other. */
export const openCropPage = (ask: CropAsk, paths: string[]) =>
  navigateTo(withQuery('/pages/components/cropper', { ...ask, fileJson: JSON.stringify(paths) }))

/** The name under which an upload list's page takes cropped pictures. */
export const takerOf = (containerId: string) => `takeCropped ${containerId}`
