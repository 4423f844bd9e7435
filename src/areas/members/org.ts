import { cacheFilePath, fetchPicture } from '@/components/picture/pictureCache'
import { $fileUtil } from '@/platform/files'
import { read } from '@/shell/http'
import { useAppData } from '@/store/appData'
import type { Identity } from '@/store/identity'

type Visitor = Pick<Identity, 'accountType' | 'orgCode'>

/** Organisations as anybody sees them. */
export const $org = {
  getOrgInfo: (orgCode: string) => read('org/getOrgInfo', { orgCode }),
  /** The same as one of the person's identities sees it. */
  getOrgInfoFor: ({ accountType: myIdentyType, orgCode: own }: Visitor, orgCode: string) =>
    read('org/getOrgInfo', { orgCode, myIdentyType }, { orgCode: own }),
  getOrgReception: ({ accountType: myIdentyType, orgCode: own }: Visitor, orgCode: string) =>
    read('org/getOrgReception', { orgCode, myIdentyType }, { orgCode: own }),
  getOrgQrcode: (orgCode: string) => read('org/getOrgQrcode', { orgCode }),

  /** Where an organisation's logo can be shown from: the copy on the phone, or its address until there is one. */
  async getOrgLogoUrl(orgCode: string) {
    const own = useAppData().getOrgLogo(orgCode)
    const logo =
      own ||
      (await read('org/query/getOrgByCode', { orgCode }).then(
        ({ orgLogo }) => orgLogo,
        () => '',
      ))
    if (!logo) return ''
    const path = cacheFilePath(logo, 'orglogo')
    if (await $fileUtil.checkFileExists(path)) return path
    void fetchPicture(logo, path)
    return logo
  },
}
