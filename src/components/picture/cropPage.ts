import { withQuery } from '@rules/addresses'

interface CropAsk {
  /** The upload list that takes the pictures. */
  containerId: string
  prox?: number
  proy?: number
  cropFixed?: boolean
}

/** Where the person crops picked files, one after the other. */
export const cropPage = (ask: CropAsk, paths: string[]) =>
  withQuery('/pages/components/cropper', { ...ask, fileJson: JSON.stringify(paths) })

/** The name under which an upload list's page takes cropped pictures. */
export const takerOf = (containerId: string) => `takeCropped ${containerId}` as const
